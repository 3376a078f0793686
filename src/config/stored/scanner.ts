/** Scanner data of the device, independent of the user. */
export interface ScannerOfPhone {
  /** Set once the user has seen the scanning guide. */
  ingredient_scan_guide_shown: 1
}
