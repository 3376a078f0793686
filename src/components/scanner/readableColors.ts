/**
 * Returns styles with the given background colour and a text colour that is readable on it; undefined if the colour is
 * not in the form #RRGGBB.
 */
export function getReadableColors(colour = '') {
  const [, red = '', green = '', blue = ''] = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(colour) ?? []
  if (!blue) return undefined
  const brightness = (299 * parseInt(red, 16) + 587 * parseInt(green, 16) + 114 * parseInt(blue, 16)) / 1000
  return { background: colour, color: brightness > 128 ? '#000' : '#fff' }
}
