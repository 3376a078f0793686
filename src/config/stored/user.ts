/** What the user centre keeps, whoever uses the phone. */
export interface UserCentreOfPhone {
  isPrivacyPolicyAgreed: boolean
}
