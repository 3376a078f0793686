import type { PageConfig } from './pageConfig'

export default {
  '/pages/public/country_list/index': {
    titleBar: 'green',
    title: 'index.selectCountryRegion',
    query: ['businessType', 'defaultCode'],
  },
  '/pages/public/currency_list/index': {
    titleBar: 'green',
    title: 'index.selectCurrency',
    query: ['businessType', 'defaultCode'],
  },
  '/pages/public/phone_code_list/index': {
    titleBar: 'green',
    title: 'index.selectCountryRegionCode',
    query: ['businessType'],
  },
  '/pages/users/area_code/index': { titleBar: 'green', title: 'index.areaCode' },
} as const satisfies Record<string, PageConfig>
