/*
 * Checks through `Merging` when a repeated save reuses the record of the failed one, and which
 * clashes reach the user as a notice. Reads and writes are replaced by small observables, and the
 * tests look at what was sent and at the notices. The saves within a test share one `Merging`,
 * which remembers the last lost save, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { RequestError } from '#core/requests/request-error';
import { Merging } from './merging.service';
import { NoticeService } from './notice.service';

it('merges a retry into the same record only if the reply was lost', async () => {
  const merging = TestBed.inject(Merging);
  // Each read takes the next entry. The first save takes "rent", its retry takes none, the save
  // with status 400 takes "rent vip" and the last one "sale". If the retry read again, the last
  // save would get "gone".
  const stored = ['rent', 'rent vip', 'sale', 'gone'];
  const read = () => of({ tags: stored.shift()!.split(' ') });
  const save = (status?: number): Promise<unknown> =>
    merging.save({ tags: ['vip'] }, { tags: [] }, read, (merged) =>
      status === undefined ? of(merged.tags) : throwError(() => new RequestError(status, '')),
    );
  await expect(save(0)).rejects.toThrow();
  expect(await save()).toEqual(['rent', 'vip']);
  await expect(save(400)).rejects.toThrow();
  expect(await save()).toEqual(['sale', 'vip']);
});

it('merges a retry into the same record only if it is the same one, and not after a while', async () => {
  // The fake timers also replace `Date.now`, by which the age of a lost save is measured.
  vi.useFakeTimers();
  const merging = TestBed.inject(Merging);
  const save = (db_id: string, tags: string[], reply: Observable<unknown> = of('')): Promise<unknown> => {
    let sent: unknown;
    const write = (edits: object): typeof reply => {
      sent = edits;
      return reply;
    };
    // The edits are the same in all saves. Only `db_id` in the opened record distinguishes a retry
    // from a save of another record.
    const opened: object = { db_id, tags: ['old'] };
    return merging
      .saveEdits({ tags: ['old', 'vip'] }, opened, () => of({ tags }), write)
      .then(
        () => sent,
        () => undefined,
      );
  };
  const lost = throwError(() => new RequestError(0, ''));
  await save('7', ['old', 'rent'], lost);
  expect(await save('8', ['old', 'sale'])).toEqual({ tags: ['old', 'sale', 'vip'] });
  await save('8', ['old', 'sale'], lost);
  // This is ten minutes, while a lost save is reused for one minute only. So the same draft is
  // merged into a newly read record.
  vi.advanceTimersByTime(600_000);
  expect(await save('8', ['old', 'new'])).toEqual({ tags: ['old', 'new', 'vip'] });
  vi.useRealTimers();
});

it('names the lines that both have changed, once they are saved', async () => {
  const [merging, notices] = [TestBed.inject(Merging), TestBed.inject(NoticeService)];
  const line = (value: number) => ({ items: [{ description: 'Água', value }] });
  // The user changed 80 to 95 and somebody else changed it to 90, so the line clashes.
  const save = (write: () => Observable<unknown>): Promise<unknown> =>
    merging.save(line(95), line(80), () => of(line(90)), write);
  await expect(save(() => throwError(() => new RequestError(400, '')))).rejects.toThrow();
  // The clash is told only after a successful write, so the failed save leaves no notice.
  expect(notices.notices()).toEqual([]);
  await save(() => of(true));
  expect(notices.notices()).toMatchObject([{ params: { lines: 'Água' } }]);
});

it('names single values that both have changed, by their labels', async () => {
  const labels: Record<string, string> = { title: 'Título', status: 'Situação', updated_at: 'Alterado em', cpf: 'CPF' };
  // Like a missing translation, an unknown key comes back unchanged, by which `Merging` sees that
  // there is no label.
  const translateKnown = (key: string): string => labels[key] ?? key;
  TestBed.configureTestingModule({ providers: [{ provide: TranslateUtils, useValue: { translateKnown } }] });
  const [merging, notices] = [TestBed.inject(Merging), TestBed.inject(NoticeService)];
  const cpf = (value: string) => ({
    fields: { a: [[{ field_id: 'c', name: 'cpf', value, configuration: {} }]] } as never,
  });
  const before = { title: 'a', status: 'a', total: 1, updated_at: 1, active: true, place: '', ...cpf('1') };
  const now = { title: 'b', status: 'b', total: 2, updated_at: 2, active: false, place: 'b', ...cpf('2') };
  const told = async (edits: object, latest: () => Observable<object> = () => of(now)): Promise<unknown> => {
    // The user's values are sent unchanged, even where they clash.
    expect(await merging.saveEdits(edits, before, latest, (sent) => of(sent))).toEqual(edits);
    const [notice] = notices.notices();
    // Without this, the next call would find the old notice.
    if (notice) notices.dismiss(notice.id);
    return (notice?.params as { lines: string } | undefined)?.lines;
  };
  // `total` clashes too but has no label, and `updated_at` is left out although it has one.
  expect(await told({ title: 'c', total: 3, updated_at: 3, active: false, ...cpf('3') })).toBe('Título, CPF');
  // Here `title` and the field equal the latest values, and `status` equals the opened one, so
  // nothing clashes.
  expect(await told({ title: 'b', status: 'a', ...cpf('2') })).toBeUndefined();
  // Edits without lists are saved even if the read fails. The opened record then stands in for the
  // latest, so no clash is found.
  expect(await told({ title: 'c' }, () => throwError(() => new RequestError(0, '')))).toBeUndefined();
});
