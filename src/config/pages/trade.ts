import type { PageRecord } from './record'

export default {
  '/pages/trades/index': { tab: true },
  '/pages/tradeLeads/buyer/purchaseDetail/index': { bar: 'green', title: 'index.purchaseDetail' },
  '/pages/square/kols/kol_add/index': { bar: 'green', title: 'index.kolAdd' },
  '/pages/square/kols/kol_list/index': { bar: 'green', title: 'index.kolList' },
  '/pages/public/product_cate_list/index': { bar: 'green', title: 'index.selectCountryRegionCode' },
  '/pages/tradeLeads/company/edit/index': { bar: 'green', title: 'index.buyerCert' },
  '/pages/tradeLeads/buyer/companyCreate/index': { bar: 'green', title: 'index.buyerCert' },
  '/pages/tradeLeads/supplier/companyCreate/index': { bar: 'green', title: 'index.supplierCert' },
  '/pages/tradeLeads/personal/cert/index': { bar: 'green', title: 'index.realNameCert' },
  '/pages/tradeLeads/buyer/companyHome/index': { bar: 'green', title: 'index.companyProfile' },
  '/pages/tradeLeads/verify/cert-guide': { bar: 'green', title: 'index.certCenter' },
  '/pages/tradeLeads/verify/cert-status': { bar: 'green', title: 'index.certCenter' },
  '/pages/tradeLeads/buyer/publish/index': { bar: 'green', title: 'index.buyerPublish' },
  '/pages/tradeLeads/supplier/publish/index': { bar: 'green', title: 'index.supplierPublish' },
  '/pages/square/trade_leads/supplyer_publish/index': { bar: 'green', title: 'index.supplierPublish' },
  '/pages/tradeLeads/supplier/companyHome/index': { bar: 'green', title: 'index.companyProfile' },
  '/pages/trades/buyer_support/index': {},
  '/pages/square/index': {},
  '/pages/tradeLeads/supplier/productDetail/index': {},
} as const satisfies Record<string, PageRecord>
