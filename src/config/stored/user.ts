/** Stored data for the Profile tab that stays when another user signs in. */
export interface UserCentreOfPhone {
  /** Set when the user agrees on the page of the privacy policy. Never read. */
  isPrivacyPolicyAgreed: boolean
}
