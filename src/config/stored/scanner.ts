/** Stored data for scanning packages that stays when another user signs in. */
export interface ScannerOfPhone {
  /** Set when the user has seen how to photograph a package. */
  ingredient_scan_guide_shown: 1
}
