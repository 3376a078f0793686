import type { PageRecord } from './record'

export default {
  '/pages/foods/scanner/index': { bar: 'green', title: 'index.halalVerify' },
  '/pages/foods/ingredient/index': {},
  '/pages/trades/scanner/camera_scan/index': {},
  '/pages/trades/scanner/scan_detail/index': {},
  '/pages/trades/scanner/ingredient_detail/index': {},
} as const satisfies Record<string, PageRecord>
