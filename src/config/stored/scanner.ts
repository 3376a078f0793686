/** What the scanner keeps, whoever uses the phone. */
export interface ScannerOfPhone {
  /** The user has read how to scan. */
  ingredient_scan_guide_shown: 1
}
