/*
 * Checks which rows the fields produce for a typed text and how the arrow keys walk through them.
 */
import { describe, expect, it } from 'vitest';
import { rowBeside, suggestionRows } from './search-field';

describe('suggestionRows', () => {
  const rows = suggestionRows(
    [
      { value: null },
      { value: 'code', display_value: 'code' },
      { value: 'city', display_value: 'city', references: [] },
      { value: 'address', display_value: 'address', references: ['Rua Santos', 'Alameda Santos'] },
    ],
    'san',
  );

  it('offers the typed text, or the suggestions for it', () => {
    expect(rows.map(({ text }) => text)).toEqual(['san', 'san', undefined, 'Rua Santos', 'Alameda Santos']);
  });

  // Four of the five rows are usable, as 2-0 has no text. So 1-0 leads to 3-0, and 3-1 continues
  // at 0-0.
  it.each([
    [undefined, 1, '0-0'],
    [undefined, -1, '3-1'],
    ['0-0', 1, '1-0'],
    ['0-0', -1, '3-1'],
    ['1-0', 1, '3-0'],
    ['3-1', 1, '0-0'],
  ] as const)('lead from %s by %i to %s', (from, step, to) => {
    expect(rowBeside(rows, from, step)).toBe(to);
  });
});
