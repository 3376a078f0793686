const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ', middot: '·', ndash: '–', mdash: '—', hellip: '…' }

function characterOf(entity: string, code: string) {
  const number = /^#x/i.test(code) ? Number.parseInt(code.slice(2), 16) : Number(code.slice(1))
  if (!code.startsWith('#')) return ENTITIES[code] ?? entity
  return number > 0 && number <= 0x10ffff ? String.fromCodePoint(number) : entity
}

/** A text that may have been written as HTML, as people read it: its paragraphs are lines. For what is HTML by design see `ServerHtml`. */
export const plainText = (text: string) => (/[<&]/.test(text) ? withoutTags(text) : text).replace(/\s*\n\s*/g, '\n').trim()

const withoutTags = (text: string) =>
  text
    .replace(/<(script|style)\b[^]*?<\/\1\s*>/gi, '')
    .replace(/<br\b[^>]*>|<\/(p|div|li|h\d|tr)\s*>/gi, '\n')
    .replace(/<\/?[a-z][^>]*>/gi, '')
    .replace(/&(#\d+|#x[\da-f]+|[a-z]+);/gi, characterOf)
