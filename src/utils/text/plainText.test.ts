import { expect, test } from 'vitest'
import { plainText } from './plainText'

test.each([
  ['<p>First &amp; last</p><p class="x">next<br/>line</p>', 'First & last\nnext\nline'],
  ['<script>alert(1)</script><img src=x onerror=alert(1)>Hello', 'Hello'],
  ['2 < 3 and 4 > 1, Salt & Pepper', '2 < 3 and 4 > 1, Salt & Pepper'],
  ['&lt;b&gt; &#128522; &#x1F60A; &unknown; &#99999999;', '<b> 😊 😊 &unknown; &#99999999;'],
  ['', ''],
])('%j reads %j', (written, read) => expect(plainText(written)).toBe(read))
