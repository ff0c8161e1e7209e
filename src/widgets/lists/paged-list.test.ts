/*
 * Drives `PagedList` by hand, without a server. `load` notes each cursor in `asked` and returns a
 * Subject, through which a test later sends the page or an error, in whatever order it likes.
 * Reads are numbered from 0 across `restart` and `more` together, so the index in `asked` tells
 * which call caused a read. The last two tests create the list with `pagedList`, which reads from
 * an effect, so they need `TestBed.tick()` after a change of the question.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { type Observable, Subject, throwError } from 'rxjs';
import { RequestError } from '#core/requests/request-error';
import { PagedList, pagedList, type RowsPage } from './paged-list';

interface Row {
  db_id: number;
  name: string;
}

const rowsOf = (...ids: number[]): Row[] => ids.map((db_id) => ({ db_id, name: `row ${db_id}` }));

describe('PagedList', () => {
  let asked: { cursor: string; answer: Subject<RowsPage<Row>> }[];
  let list: PagedList<Row>;
  const ids = (): number[] => list.rows().map((row) => row.db_id);
  // Leaves `count` out of the page when none is given, instead of passing it as undefined. The
  // Subject isn't completed, so the list must take the first value as the whole page.
  const answer = (read: number, rows: Row[], cursor = '', count?: number): void =>
    asked[read]!.answer.next({ rows, cursor, ...(count !== undefined && { count }) });
  // A Subject doesn't replay, so an answer reaches the list only after it has subscribed.
  const load = (cursor: string): Observable<RowsPage<Row>> => {
    const reading = new Subject<RowsPage<Row>>();
    asked.push({ cursor, answer: reading });
    return reading;
  };

  beforeEach(() => {
    asked = [];
    list = new PagedList({ load });
  });

  it('reads page by page, shows each row once, and stops at the end', () => {
    list.more();
    expect(asked).toHaveLength(0);
    list.restart();
    list.more();
    expect([asked.length, list.loading(), list.ended()]).toEqual([1, true, false]);
    answer(0, rowsOf(1, 2, 3), 'second', 5);
    expect([list.loading(), list.count()]).toEqual([false, 5]);

    // The second call comes while the page is still on its way and must not ask for it twice.
    list.more();
    list.more();
    expect(asked.map(({ cursor }) => cursor)).toEqual(['', 'second']);
    // A row was added at the top in the meantime, so the third row arrives again.
    answer(1, [{ db_id: 3, name: 'newer' }, ...rowsOf(4, 5)], '');
    // Row 3 keeps its place from the first page but takes the values of the second, so 1, 2, 3 and
    // 3, 4, 5 make five rows.
    expect(ids()).toEqual([1, 2, 3, 4, 5]);
    expect(list.rows()[2]!.name).toBe('newer');
    list.more();
    expect([asked.length, list.ended()]).toEqual([2, true]);
  });

  // Without this rule, a service that returns the cursor it was given would be asked for the same
  // page again and again.
  it('ends at a cursor that repeats itself', () => {
    list.restart();
    answer(0, rowsOf(1), 'next');
    list.more();
    answer(1, [], 'next');
    expect(list.ended()).toBe(true);
  });

  it('ignores the late answer to an earlier read', () => {
    list.restart();
    list.restart();
    answer(1, rowsOf(2));
    answer(0, rowsOf(1));
    expect(ids()).toEqual([2]);
  });

  it('keeps the old rows while reading again, unless the question has changed', () => {
    list.restart();
    answer(0, rowsOf(1, 2), 'next', 9);
    list.restart();
    expect(ids()).toEqual([1, 2]);
    answer(1, rowsOf(2), '', 1);
    expect([ids(), list.count()]).toEqual([[2], 1]);
    // Passing true empties the rows and the count at once, before any answer; a plain `restart`
    // leaves both until the new page is there.
    list.restart(true);
    expect([ids(), list.count()]).toEqual([[], undefined]);
  });

  it('reads as many rows again as the screen needs', () => {
    // Two rows don't reach 3, so the list asks for the second page by itself and shows nothing
    // yet. Four rows do, so both pages appear together and the third isn't asked for.
    list.reach = 3;
    list.restart();
    answer(0, rowsOf(1, 2), 'second');
    expect([ids(), list.loading()]).toEqual([[], true]);
    answer(1, rowsOf(3, 4), 'third');
    expect([ids(), asked.length]).toEqual([[1, 2, 3, 4], 2]);
  });

  it('distinguishes a failed first page from a failed further one, and can try both again', () => {
    list.restart();
    asked[0]!.answer.error(new RequestError(500, 'down'));
    expect([list.failed()?.message, list.moreFailed(), list.loading()]).toEqual(['down', undefined, false]);
    list.restart();
    expect(list.failed()).toBeUndefined();
    answer(1, rowsOf(1), 'next');
    list.more();
    asked[2]!.answer.error(new RequestError(0, 'lost'));
    expect([list.moreFailed()?.message, ids()]).toEqual(['lost', [1]]);
    // The failed page left the cursor alone, so the same 'next' is asked for again, and the error
    // goes away as soon as the new read starts.
    list.more();
    expect([asked[3]!.cursor, list.moreFailed()]).toEqual(['next', undefined]);

    // A failed refresh stays known while its old rows go on.
    list.restart();
    asked[4]!.answer.error(new RequestError(500, 'down'));
    list.more();
    answer(5, rowsOf(2), '');
    expect([asked[5]!.cursor, ids(), list.failed()?.message]).toEqual(['next', [1, 2], 'down']);

    // This error arrives while `restart` is still running, and it isn't a `RequestError`; the list
    // must report it all the same.
    list = new PagedList({ load: () => throwError(() => new Error('early')) });
    list.restart();
    expect(list.failed()?.message).toBe('early');
    // Without a first page, nothing follows an added row.
    list.insert(rowsOf(1)[0]!);
    expect(list.goesOn()).toBe(false);
  });

  it('repeats edits that were made while an answer was on its way', () => {
    list.restart();
    answer(0, rowsOf(1, 2, 3), 'next', 10);
    list.restart();
    list.replace(2, { db_id: 2, name: 'edited' });
    list.remove(3);
    // The new row goes before the first row that passes the test, here row 2. One removal and one
    // insertion leave the count at 10.
    list.insert({ db_id: 9, name: 'new' }, (row) => row.db_id > 1);
    expect([ids(), list.count()]).toEqual([[1, 9, 2], 10]);
    // The answer still has row 3, the old name and no row 9, so all three edits are applied to it
    // again.
    answer(1, rowsOf(1, 2, 3), 'next', 10);
    expect([ids(), list.count(), list.rows()[2]!.name]).toEqual([[1, 9, 2], 10, 'edited']);
    // A key that is already in the list adds no second row.
    list.insert({ db_id: 9, name: 'again' });
    expect(ids()).toEqual([1, 9, 2]);
  });

  it('reads by itself for every new question, and stops with its screen', () => {
    const question = signal<string | undefined>(undefined);
    const questions: string[] = [];
    list = TestBed.runInInjectionContext(() =>
      pagedList({ question, load: (cursor, text) => (questions.push(text), load(cursor)) }),
    );
    TestBed.tick();
    // An undefined question means there is nothing to ask yet, so the effect doesn't read.
    expect(questions).toEqual([]);
    question.set('a');
    TestBed.tick();
    answer(0, rowsOf(1), 'next');
    question.set('b');
    // The effect hasn't seen 'b' yet, so this page still belongs to 'a'. The tick then drops the
    // rows and reads for 'b', which makes it the third read.
    list.more();
    TestBed.tick();
    expect([questions, ids()]).toEqual([['a', 'a', 'b'], []]);
    TestBed.resetTestingModule();
    expect(asked[2]!.answer.observed).toBe(false);
  });

  it('brings the rows back if a new question fails, and goes on with the former one', () => {
    const question = signal('a');
    const questions: string[] = [];
    list = TestBed.runInInjectionContext(() =>
      pagedList({ question, keepsRows: true, load: (cursor, text) => (questions.push(text), load(cursor)) }),
    );
    TestBed.tick();
    answer(0, rowsOf(1), 'next', 2);
    for (const text of ['b', 'c']) {
      question.set(text);
      TestBed.tick();
    }
    expect([ids(), list.loading()]).toEqual([[], true]);
    asked[2]!.answer.error(new RequestError(0, 'lost'));
    // 'b' was replaced before it was answered, so the list returns to 'a', the last question with
    // rows. Since there are rows to show, `failed` stays undefined.
    expect([ids(), list.count(), list.failed()]).toEqual([[1], 2, undefined]);
    list.more();
    answer(3, rowsOf(2));
    // The further page must go with the question of the shown rows: 'a' with its cursor 'next',
    // although the signal says 'c'.
    expect([ids(), questions, asked[3]!.cursor]).toEqual([[1, 2], ['a', 'b', 'c', 'a'], 'next']);

    // Rows that were cleared since don't come back.
    list.restart(true);
    // The first `restart(true)` sets the rows aside in case it fails; `clear` discards those too,
    // so the later failure has nothing to bring back and is reported.
    list.clear();
    list.restart(true);
    asked.at(-1)!.answer.error(new RequestError(0, 'lost'));
    expect([ids(), !!list.failed()]).toEqual([[], true]);
  });
});
