/*
 * Checks with fake timers that clicks outside the field wait for the release and are then
 * replayed.
 */
import { holdClicks } from './hold-clicks';

afterEach(() => void vi.useRealTimers());

it('releases the clicks on other elements in their order, one for each element', () => {
  vi.useFakeTimers();
  const pressed: string[] = [];
  const show = (name: string): HTMLElement => {
    const button = document.body.appendChild(document.createElement('button'));
    button.addEventListener('click', () => pressed.push(name));
    return button;
  };
  const [field, chip, apply] = [show('field'), show('chip'), show('apply')] as const;
  const waits = vi.fn();
  const release = holdClicks(field, waits);
  for (const element of [field, chip, apply, apply]) element.click();
  // `waits` runs for both taps on `apply`, although only one of them is replayed.
  expect([pressed, waits.mock.calls.length]).toEqual([['field'], 3]);
  release();
  // The clicks are replayed by timers, even the first.
  vi.runAllTimers();
  expect(pressed).toEqual(['field', 'chip', 'apply']);
  chip.click();
  expect(pressed.at(-1)).toBe('chip');
});
