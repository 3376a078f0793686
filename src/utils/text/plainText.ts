const ENTITIES: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
  middot: '·',
  ndash: '–',
  mdash: '—',
  hellip: '…',
}

function decodeEntity(entity: string, code: string) {
  const number = /^#x/i.test(code) ? Number.parseInt(code.slice(2), 16) : Number(code.slice(1))
  if (!code.startsWith('#')) return ENTITIES[code] ?? entity
  return number > 0 && number <= 0x10ffff ? String.fromCodePoint(number) : entity
}

/** Position after the last ">". Searching for tags beyond it would scan the rest of the text again for each "<". */
const findEndOfTags = (text: string) => text.lastIndexOf('>') + 1

export const hasHtmlTags = (text: string) => /<\/?[a-z]/i.test(text.slice(0, findEndOfTags(text)))

/**
 * Removes all tags in one pass, because the text left between two removed tags could look like a tag. An unclosed
 * script extends to the end.
 */
const TAGS = /<(script|style)\b[^>]*>[^]*?(?:<\/\1\s*>|$)|(<br\b[^>]*>|<\/(?:p|div|li|h\d|tr)\s*>)|<\/?[a-z][^>]*>/gi

function removeTags(text: string) {
  const end = findEndOfTags(text)
  const withoutTags =
    text.slice(0, end).replace(TAGS, (_tag, _hidden?: string, lineEnd?: string) => (lineEnd ? '\n' : '')) +
    text.slice(end)
  return withoutTags.replace(/&(#\d+|#x[\da-f]+|[a-z]+);/gi, decodeEntity)
}

/**
 * Converts text that may contain HTML to plain text, with one line per paragraph. For content that is always HTML see
 * `ServerHtml`.
 */
export const toPlainText = (text: string) =>
  (/[<&]/.test(text) ? removeTags(text) : text)
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join('\n')
