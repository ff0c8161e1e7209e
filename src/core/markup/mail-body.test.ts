/*
 * Checks that moving the lines of a long e-mail into blocks of 200 neither loses nor reorders
 * them.
 */
import { expect, it } from 'vitest';
import { prepareMailBody } from './mail-body';

it('keeps the order of a very long text whose later parts are laid out later', () => {
  const body = document.createElement('body');
  // The 1001 `<br>` elements are one more than 5 × 200, up to which a block stays undivided.
  body.innerHTML = `<div>${Array.from({ length: 1001 }, (_, i) => `${i} linha<br>`).join('')}fim</div>`;
  const words = body.textContent;
  prepareMailBody(body, false);
  expect(body.textContent).toBe(words);
  expect(body.querySelector('div div')?.textContent).toMatch(/^200 linha.*399 linha$/);
});
