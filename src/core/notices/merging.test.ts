import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { RequestError } from '#core/requests/request-error';
import { Merging } from './merging.service';
import { NoticeService } from './notice.service';

it('merges a retry into the same record only if the reply was lost', async () => {
  const merging = TestBed.inject(Merging);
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

it('names the lines that both have changed, once they are saved', async () => {
  const [merging, notices] = [TestBed.inject(Merging), TestBed.inject(NoticeService)];
  const line = (value: number) => ({ items: [{ description: 'Água', value }] });
  const save = (write: () => Observable<unknown>): Promise<unknown> =>
    merging.save(line(95), line(80), () => of(line(90)), write);
  await expect(save(() => throwError(() => new RequestError(400, '')))).rejects.toThrow();
  expect(notices.notices()).toEqual([]);
  await save(() => of(true));
  expect(notices.notices()).toMatchObject([{ params: { lines: 'Água' } }]);
});
