/*
 * Checks that `runEach` limits how many steps overlap and that a failed step becomes an outcome.
 */
import { defer, delay, finalize, of, throwError } from 'rxjs';
import { runEach } from './run-each';

it('runs a few steps at a time, continues after a failure and returns all outcomes', async () => {
  let running = 0;
  let most = 0;
  const outcomes = await runEach([1, 2, 3, 4, 5, 6, 7, 8, 9], (item) =>
    defer(() => {
      most = Math.max(most, ++running);
      // Items 4 and 8 fail at once; `finalize` lowers the count for them too.
      return item % 4 ? of({}).pipe(delay(5)) : throwError(() => 'refused');
    }).pipe(finalize(() => running--)),
  );
  expect(most).toBe(4);
  expect(outcomes).toHaveLength(9);
  expect(outcomes.filter(({ error }) => error)).toEqual([4, 8].map((item) => ({ item, error: 'refused' })));
});
