/** What the scanner keeps in the phone's storage. */
export interface StoredByScanner {
  /** The user has read how to scan. */
  ingredient_scan_guide_shown: 1
}
