/*
 * Checks how long stored choices survive, and what reading and resetting do in awkward cases,
 * against the real `localStorage`.
 */
import { type Lasting, readChoice, recordChoice, resetLocalChoices, textChoice, writeChoice } from './local-choices';

const LASTING: readonly Lasting[] = ['run', 'agency', 'user', 'device'];
const choices = LASTING.map((lasting) => textChoice(`test_${lasting}`, lasting));

it.each([
  ['run', ['agency', 'user', 'device']],
  ['agency', ['user', 'device']],
  ['user', ['device']],
] as const)('keeps what outlasts the %s', (leaving, left) => {
  // Each choice stores its own lifetime as its value, so the list of survivors below reads as a
  // list of lifetimes.
  for (const choice of choices) writeChoice(choice, choice.lasting);
  resetLocalChoices(leaving);
  expect(choices.flatMap((choice) => readChoice(choice) ?? [])).toEqual(left);
});

it('returns undefined for an invalid record', () => {
  const record = recordChoice<{ a: number }>('test_record', 'device');
  writeChoice(record, { a: 1 });
  expect(readChoice(record)).toEqual({ a: 1 });
  // The truncated JSON makes `JSON.parse` throw, which `readChoice` turns into undefined.
  localStorage.setItem('test_record', '{"a":');
  expect(readChoice(record)).toBeUndefined();
});

it('clears a choice even if its code isn’t loaded', () => {
  // Nothing registers this choice; the reset finds it through the "lasting:" mark that
  // `writeChoice` stores beside the value.
  writeChoice({ key: 'test_earlier', lasting: 'user', read: String, write: String }, 'inactives');
  resetLocalChoices('user');
  expect(localStorage.getItem('test_earlier')).toBeNull();
});
