/** Account screen data of the device, independent of the user. */
export interface UserCentreOfPhone {
  isPrivacyPolicyAgreed: boolean
}
