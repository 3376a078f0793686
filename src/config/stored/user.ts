/** Stored data for the Profile tab that stays when another user signs in. */
export interface UserCentreOfPhone {
  isPrivacyPolicyAgreed: boolean
}
