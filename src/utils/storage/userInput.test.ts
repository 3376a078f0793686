import { beforeEach, expect, test, vi } from 'vitest'
import { IDBFactory } from 'fake-indexeddb'
import { openRecordStore, createPrefixRange } from '@/platform/recordStore'

beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory())
  vi.resetModules()
})

test.each([
  ['signed in', 7, 9],
  ['signed in last', undefined, 7],
])('input stored by earlier versions is assigned to the user who %s', async (_, uid, lastUid) => {
  const FORM = '/pages/tradeLeads/buyer/publish/index'
  const TRADER = '/pages/survey/trader/index'
  await openRecordStore('forms').putAll([
    [[FORM, 'unit'], { field: 'unit', value: 'KG' }],
    [[FORM, 'quantity'], { field: 'quantity', value: '5' }],
  ])
  await openRecordStore('drafts').put('buyerCertDraft', { companyName: 'Salt' })

  const [{ userId }, { getInputStore, upgradeStoredInput }, { storage }] = await Promise.all([
    import('@/utils/server/session'),
    import('./userInput'),
    import('./cache'),
  ])
  storage.setItem('lastUid', lastUid)
  storage.setItem('sentBuyerCert', { companyName: 'Salt' })
  storage.setItem('saved_trips', { hash: 5 })
  storage.setItem('survey_progress_trader', { answers: { company_name: 'Salt' } })
  userId.value = uid
  await upgradeStoredInput()
  userId.value = 8
  expect(await getInputStore('forms').list()).toHaveLength(3)
  expect(await getInputStore('forms').list({ keyRange: createPrefixRange('7', FORM) })).toEqual([
    { field: 'quantity', value: '5' },
    { field: 'unit', value: 'KG' },
  ])
  expect(await getInputStore('forms').get(['7', TRADER, 'answers'])).toEqual({
    field: 'answers',
    value: { company_name: 'Salt' },
  })
  expect(await getInputStore('drafts').get(['7', 'buyerCertDraft'])).toEqual({ companyName: 'Salt' })
  expect(storage.getItem('sentBuyerCert_7')).toEqual({ companyName: 'Salt' })
  expect(storage.getItem('saved_trips_7')).toEqual({ hash: 5 })
})
