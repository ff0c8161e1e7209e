/*
 * Checks the key and typing rules of lists on five names, where -1 stands for no active row.
 */
import { rowAfterKey, rowForText } from './list-keys';

/**
 * Élcio covers accents in a name, and É below covers them in typed letters.
 */
const names = ['Ativo', 'Ana', 'Élcio', 'Inativo', 'Elaine'];
/**
 * With rows 0 and 3 disabled, Home lands on 1, and ArrowDown from 2 skips to 4.
 */
const disabled = new Set([0, 3]);

describe('keys in a list', () => {
  it.each([
    ['ArrowDown', -1, 1],
    ['ArrowUp', -1, 4],
    ['ArrowDown', 2, 4],
    ['ArrowDown', 4, 1],
    ['ArrowUp', 1, 4],
    ['Home', 4, 1],
    ['End', 1, 4],
    ['Tab', 1, undefined],
  ])('%s from %i leads to %s', (key, active, row) => {
    expect(rowAfterKey(key, active, names.length, (i) => disabled.has(i))).toBe(row);
  });

  it('returns undefined when nothing can be chosen', () => {
    expect(rowAfterKey('ArrowDown', -1, 3, () => true)).toBeUndefined();
    // With no rows the search loop never runs.
    expect(rowAfterKey('End', -1, 0, () => false)).toBeUndefined();
  });

  it.each([
    ['a', -1, 0],
    ['a', 0, 1],
    ['aa', 1, 0],
    ['an', 0, 1],
    ['el', 2, 2],
    ['ela', 2, 4],
    ['É', 2, 4],
    ['x', 0, undefined],
  ])('"%s" from %i finds %s', (typed, active, row) => {
    expect(rowForText(typed, active, names.length, (i) => names[i]!)).toBe(row);
  });
});
