/**
 * What a fault keeps from being shown: the code did not come, or a component could not be set up or drawn. Nothing for
 * all that throws later, in a tap or a timer. Vue names the place in words, and in the built app by a number.
 */
export function getUnshownPart(where: string) {
  if (/(setup function|render function|component update|#runtime-(0|1|15))$/.test(where)) return 'component'
  return /(async component loader|#runtime-13)$/.test(where) ? 'code' : undefined
}
