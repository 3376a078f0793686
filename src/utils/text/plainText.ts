const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ', middot: '·', ndash: '–', mdash: '—', hellip: '…' }

function characterOf(entity: string, code: string) {
  const number = /^#x/i.test(code) ? Number.parseInt(code.slice(2), 16) : Number(code.slice(1))
  if (!code.startsWith('#')) return ENTITIES[code] ?? entity
  return number > 0 && number <= 0x10ffff ? String.fromCodePoint(number) : entity
}

/** Up to here every "<" finds a ">": a search for tags beyond it would look through the rest of the text again for each "<". */
const endOfTags = (text: string) => text.lastIndexOf('>') + 1

export const hasHtmlTags = (text: string) => /<\/?[a-z]/i.test(text.slice(0, endOfTags(text)))

/** In one pass: what stands between two tags could look like one when they are gone. A script without an end goes on to the end. */
const TAGS = /<(script|style)\b[^>]*>[^]*?(?:<\/\1\s*>|$)|(<br\b[^>]*>|<\/(?:p|div|li|h\d|tr)\s*>)|<\/?[a-z][^>]*>/gi

function withoutTags(text: string) {
  const end = endOfTags(text)
  const words = text.slice(0, end).replace(TAGS, (_tag, _hidden?: string, lineEnd?: string) => (lineEnd ? '\n' : '')) + text.slice(end)
  return words.replace(/&(#\d+|#x[\da-f]+|[a-z]+);/gi, characterOf)
}

/** A text that may have been written as HTML, as people read it: its paragraphs are lines. For what is HTML by design see `ServerHtml`. */
export const toPlainText = (text: string) =>
  (/[<&]/.test(text) ? withoutTags(text) : text)
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join('\n')
