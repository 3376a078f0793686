export interface GeneratedAvatar {
  initial: string
  bgColor: string
}

const IDEOGRAPH = /[\u4e00-\u9fa5]/

/** Returns a number that is always the same for a name. */
export function hashName(name: string) {
  let hash = 0
  // only the shift reduces to 32 bits; reducing the sum too would change existing colours
  for (let index = 0; index < name.length; index++) hash = name.charCodeAt(index) + ((hash << 5) - hash)
  return Math.abs(hash)
}

/** Returns a colour that is always the same for a name. */
export function getNameColor(name: string) {
  const hash = hashName(name)
  return `hsl(${hash % 360}, ${70 + (hash % 30)}%, ${50 + (hash % 10)}%)`
}

/** Returns the last character of a Chinese name, otherwise the first letter. */
export function getInitial(name: string) {
  const letters = [...name.trim()]
  return (IDEOGRAPH.test(name) ? letters.at(-1) : letters[0]?.toUpperCase()) ?? ''
}

/**
 * Creates an avatar for people and companies without a picture: the first character on a colour that depends on the
 * name.
 */
export function generateAvatar(name?: string | null): GeneratedAvatar {
  const text = name?.trim()
  if (!text) return { initial: 'U', bgColor: '#007AFF' }
  const first = [...text][0]!
  return {
    initial: IDEOGRAPH.test(text) ? first : first.toUpperCase(),
    bgColor: getNameColor(text),
  }
}
