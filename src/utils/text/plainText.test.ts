import { expect, test } from 'vitest'
import { hasHtmlTags, toPlainText } from './plainText'

test.each([
  ['<p>First &amp; last</p><p class="x">next<br/>line</p>', 'First & last\nnext\nline'],
  ['<script>alert(1)</script><img src=x onerror=alert(1)>Hello', 'Hello'],
  ['2 < 3 and 4 > 1, Salt & Pepper', '2 < 3 and 4 > 1, Salt & Pepper'],
  ['&lt;b&gt; &#128522; &#x1F60A; &unknown; &#99999999;', '<b> 😊 😊 &unknown; &#99999999;'],
  ['<style>p{}</style><p>One <b>bold</b><br>word</p> 1 < 2', 'One bold\nword\n1 < 2'],
  ['a\n \n  b', 'a\nb'],
  ['', ''],
])('%j is converted to %j', (written, read) => expect(toPlainText(written)).toBe(read))

test.each(['<br', '</p', '<script>', '<script></style>', '</script ', '&a', ' ', ' \n', '<'])(
  'a long text of repeated %j is converted quickly',
  part => {
    const text = part.repeat(100_000)
    const started = performance.now()
    toPlainText(`x${text}x`)
    toPlainText(`${text}>`)
    hasHtmlTags(text)
    expect(performance.now() - started).toBeLessThan(500)
  },
)
