import type { PageConfig } from './pageConfig'

export default {
  '/pages/trades/index': { signIn: true, tab: true },
  '/pages/tradeLeads/buyer/purchaseDetail/index': {
    titleBar: 'green',
    title: 'index.purchaseDetail',
    linkQuery: ['id'],
  },
  '/pages/square/kols/kol_add/index': { signIn: true, titleBar: 'green', title: 'index.kolAdd' },
  '/pages/square/kols/kol_list/index': { signIn: true, titleBar: 'green', title: 'index.kolList' },
  '/pages/public/product_cate_list/index': {
    signIn: true,
    titleBar: 'green',
    title: 'supplierPub.categories',
    query: ['businessType'],
  },
  '/pages/tradeLeads/company/edit/index': { signIn: true, titleBar: 'green', title: 'index.buyerCert' },
  '/pages/tradeLeads/buyer/companyCreate/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.buyerCert',
    query: ['id', 'again'],
  },
  '/pages/tradeLeads/supplier/companyCreate/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.supplierCert',
    query: ['id', 'again'],
  },
  '/pages/tradeLeads/personal/cert/index': { signIn: true, titleBar: 'green', title: 'index.realNameCert' },
  '/pages/tradeLeads/buyer/companyHome/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.companyProfile',
    linkQuery: ['id'],
  },
  '/pages/tradeLeads/verify/cert-guide': { signIn: true, titleBar: 'green', title: 'index.certCenter', query: ['id'] },
  '/pages/tradeLeads/verify/cert-status': {
    signIn: true,
    titleBar: 'green',
    title: 'index.certCenter',
    query: ['id'],
    singleInstance: true,
  },
  '/pages/tradeLeads/buyer/publish/index': { signIn: true, titleBar: 'green', title: 'index.buyerPublish' },
  '/pages/tradeLeads/supplier/publish/index': { signIn: true, titleBar: 'green', title: 'index.supplierPublish' },
  '/pages/square/trade_leads/supplyer_publish/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.supplierPublish',
  },
  '/pages/tradeLeads/supplier/companyHome/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.companyProfile',
    linkQuery: ['id'],
  },
  '/pages/trades/buyer_support/index': { titleBar: 'green', title: 'procurement.title' },
  '/pages/square/index': { signIn: true },
  '/pages/tradeLeads/supplier/productDetail/index': { linkQuery: ['id'] },
} as const satisfies Record<string, PageConfig>
