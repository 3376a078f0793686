import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { deleteRecords, recordStore } from '@/platform/recordStore'
import { forgetUser } from '@/utils/storage/personal'
import { useDraft } from './draft'

test('a draft that is still being saved as another user signs in goes with the first one', async () => {
  const open = () => effectScope().run(() => useDraft('supplierDraft', { copy: () => ({ companyName: 'Salt' }), fill: () => {} }))!
  const draft = open()
  await draft.loaded
  expect(await draft.save()).toBe(true)
  expect(await open().loaded).toEqual({ companyName: 'Salt' })
  // phones drop the connection of an app that slept
  deleteRecords('drafts')
  await new Promise(resolve => setTimeout(resolve, 20))
  const saved = draft.save()
  forgetUser()
  await saved
  expect(await recordStore('drafts').list()).toEqual([])
})
