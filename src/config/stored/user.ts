/** What the user centre keeps in the phone's storage. */
export interface StoredByUser {
  isPrivacyPolicyAgreed: boolean
}
