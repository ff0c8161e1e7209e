import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Reading } from './reading';

it('keeps what was read while it is read again, and never shows the answer to an earlier question', async () => {
  const question = signal('a');
  const replies: Subject<string>[] = [];
  const read = (): Subject<string> => replies[replies.push(new Subject()) - 1]!;
  const reading = TestBed.runInInjectionContext(() => new Reading(read, question));
  TestBed.tick();
  replies[0]!.next('first');

  const again = reading.again();
  replies[1]!.error({ status: 500 });
  await again;
  expect([reading.value(), reading.failure()]).toEqual(['first', { status: 500 }]);

  void reading.again();
  question.set('b');
  TestBed.tick();
  replies[2]!.next('late');
  expect([reading.value(), reading.failure()]).toEqual([undefined, undefined]);
});
