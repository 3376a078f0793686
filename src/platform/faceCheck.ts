/**
 * Whether who is before the camera is there in person, and is the one on the identity card. There is no such check yet:
 * a real one takes its place here. Nothing but its own word counts as a verification.
 */
export async function checkFace(): Promise<'verified' | 'refused' | 'unavailable'> {
  return 'unavailable'
}
