import type { PageConfig } from './pageConfig'

export default {
  '/pages/foods/scanner/index': { signIn: true, titleBar: 'green', title: 'index.halalVerify', query: ['tool'] },
  '/pages/foods/ingredient/index': { titleBar: 'white', untranslatedTitle: '个人主页' },
  '/pages/trades/scanner/camera_scan/index': { signIn: true, title: 'cameraScan.title' },
  '/pages/trades/scanner/scan_detail/index': {
    signIn: true,
    title: 'scanDetail.productDetails',
    linkQuery: ['productId'],
    query: ['image', 'name'],
  },
  '/pages/trades/scanner/ingredient_detail/index': {
    signIn: true,
    title: 'scanDetail.ingredients',
    linkQuery: ['ingredientCode', 'lang'],
  },
} as const satisfies Record<string, PageConfig>
