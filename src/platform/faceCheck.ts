/**
 * Checks whether the person in front of the camera is real and matches the identity card. Not implemented yet: until
 * then nobody is verified.
 */
export async function checkFace(): Promise<'verified' | 'refused' | 'unavailable'> {
  return 'unavailable'
}
