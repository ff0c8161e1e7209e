import { foldAccents } from '#core/texts/fold-accents';

/** The row that an arrow key, Home or End moves to. Skips disabled rows and continues at the other end. */
export function rowAfterKey(
  key: string,
  active: number,
  count: number,
  isDisabled: (row: number) => boolean,
): number | undefined {
  if (!['ArrowDown', 'ArrowUp', 'Home', 'End'].includes(key)) return undefined;
  const step = key === 'ArrowUp' || key === 'End' ? -1 : 1;
  const fromEnd = key === 'Home' || key === 'End' || active < 0;
  const start = fromEnd ? (step > 0 ? 0 : count - 1) : active + step;
  for (let passed = 0; passed < count; passed++) {
    const row = (start + passed * step + 2 * count) % count;
    if (!isDisabled(row)) return row;
  }
  return undefined;
}

/** The next row that starts with the typed letters, ignoring accents. Repeating one letter moves through its rows. */
export function rowForText(
  typed: string,
  active: number,
  count: number,
  nameOf: (row: number) => string,
): number | undefined {
  const text = foldAccents(typed);
  const again = [...text].every((letter) => letter === text[0]);
  const sought = again ? text[0]! : text;
  const start = again ? active + 1 : Math.max(active, 0);
  for (let passed = 0; passed < count; passed++) {
    const row = (start + passed) % count;
    if (foldAccents(nameOf(row)).startsWith(sought)) return row;
  }
  return undefined;
}
