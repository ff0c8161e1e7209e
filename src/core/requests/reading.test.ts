/*
 * Checks what happens to answers that fail, come late or belong to a replaced question. The test
 * fires the replies by hand through subjects, which fixes their order.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { LatestAnswer } from './latest-answer';
import { Reading } from './reading';

it('keeps the value while it is read again, and ignores answers to earlier questions', async () => {
  const question = signal('a');
  const replies: Subject<string>[] = [];
  // `push` returns the new length, so `replies[n]` answers read number n, counted from 0.
  const read = (): Subject<string> => replies[replies.push(new Subject()) - 1]!;
  const reading = TestBed.runInInjectionContext(() => new Reading(read, question));
  TestBed.tick();
  replies[0]!.next('first');

  const again = reading.again();
  replies[1]!.error({ status: 500 });
  await again;
  expect([reading.value(), reading.failure()]).toEqual(['first', { status: 500 }]);

  // Not awaited, because its reply is held back until the question has changed.
  void reading.again();
  question.set('b');
  TestBed.tick();
  replies[2]!.next('late');
  expect([reading.value(), reading.failure()]).toEqual([undefined, undefined]);
});

it('debounces questions, ignores late answers, and skips the debounce before a save', async () => {
  const calculation = TestBed.runInInjectionContext(() => new LatestAnswer());
  const [asked, taken, late] = [[] as number[], [] as number[], new Subject<number>()];
  const take = (answer: number): void => void taken.push(answer);
  calculation.ask({ ask: () => late, take });
  // Each question cancels the one before, so 1 and 2 end during their pause and are never asked.
  for (const key of [1, 2, 3]) calculation.ask({ ask: () => (asked.push(key), of(key)), take, pause: 60_000 });
  late.next(0);
  // Cuts the pause of a minute short, so question 3 is asked and answered at once.
  await calculation.settled();
  expect([asked, taken, calculation.pending()]).toEqual([[3], [3], false]);
});
