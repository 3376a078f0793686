import { expect, test } from 'vitest'
import { certText, getCertLabel, getEnum, getMainCategories, getPatentLabel } from './tradeValues'

test('known values are translated; unknown ones are returned unchanged', () => {
  expect(getEnum('customization').options.map(({ label }) => label)).toEqual([
    'Not Custom',
    'Custom',
    'OEM',
    'ODM',
    'OEM & ODM',
  ])
  expect(getEnum('certification').map).toMatchObject({ FSSC22000: 'FSSC 22000', Organic: 'Organic Certification' })
  expect(getEnum('unit')).toEqual({ map: {}, options: [] })
  expect(getMainCategories().map.meat_and_seafood).toBe('Meat & Seafood')
  expect(['COMPANY_PREMIUM', 'NONE', '', undefined].map(certText)).toEqual([
    'Premium Verified',
    'Not Certified',
    'Not Certified',
    'Not Certified',
  ])
  expect([' HALAL ', 'Non-halal'].map(getCertLabel)).toEqual(['Halal', 'Non-halal'])
  expect([getPatentLabel('UTILITY', 'buyerList'), getPatentLabel('Pending', 'purchaseDetail')]).toEqual([
    'Utility Model Patent',
    'Pending',
  ])
})
