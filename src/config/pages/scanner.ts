import type { PageRecord } from './record'

export default {
  '/pages/foods/scanner/index': { signIn: true, bar: 'green', title: 'index.halalVerify' },
  '/pages/foods/ingredient/index': {},
  '/pages/trades/scanner/camera_scan/index': { signIn: true },
  '/pages/trades/scanner/scan_detail/index': { signIn: true },
  '/pages/trades/scanner/ingredient_detail/index': { signIn: true },
} as const satisfies Record<string, PageRecord>
