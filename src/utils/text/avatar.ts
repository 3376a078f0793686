export interface LetterAvatar {
  initial: string
  bgColor: string
}

const IDEOGRAPH = /[\u4e00-\u9fa5]/

/** Always the same number for one name. */
export function hashName(name: string) {
  let hash = 0
  // the shift reduces to 32 bits, the sum does not: other colours would come out if it did
  for (let index = 0; index < name.length; index++) hash = name.charCodeAt(index) + ((hash << 5) - hash)
  return Math.abs(hash)
}

/** Always the same colour for one name. */
export function getNameColor(name: string) {
  const size = hashName(name)
  return `hsl(${size % 360}, ${70 + (size % 30)}%, ${50 + (size % 10)}%)`
}

/** People go by their last ideograph, or else by their first letter. */
export function getInitial(name: string) {
  const letters = [...name.trim()]
  return (IDEOGRAPH.test(name) ? letters.at(-1) : letters[0]?.toUpperCase()) ?? ''
}

/** An initial on a colour for people and companies without a picture; always the same for one name. */
export function generateAvatar(name?: string | null): LetterAvatar {
  const text = name?.trim()
  if (!text) return { initial: 'U', bgColor: '#007AFF' }
  const first = [...text][0]!
  return {
    initial: IDEOGRAPH.test(text) ? first : first.toUpperCase(),
    bgColor: getNameColor(text),
  }
}
