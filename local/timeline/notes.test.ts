/*
 * Runs `plainMarkup` on nested, unclosed and malformed tags.
 */
import { plainMarkup } from './notes.ts';

// Removing the inner `<img>` from `<<img>img src=x` forms a new tag, whose `<` is then escaped.
it.each([
  ['um<BR class="x">dois<br/>', 'um<br>dois<br>'],
  ['<<img>img src=x onerror=alert(1)>', '&lt;img src=x onerror=alert(1)>'],
  ['<<<b>b>script>alert(1)', '&lt;&lt;b>script>alert(1)'],
  ['<<b>br onload=alert(1)>', '&lt;br onload=alert(1)>'],
  ['veja <img src=x', 'veja '],
  ['<!-- x --> 2 < 3', '&lt;!-- x --> 2 &lt; 3'],
])('removes all markup except line breaks from %s', (sent, kept) => expect(plainMarkup(sent)).toBe(kept));
