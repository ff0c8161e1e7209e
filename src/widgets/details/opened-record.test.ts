/*
 * Exercises openedRecord with requests that the tests answer by hand through subjects, so that
 * each moment between request and answer can be checked. A test opens "Ana", lets Angular start
 * the read, answers or fails it, and then waits for promises to settle before it looks at the
 * signals. Saves are driven the same way, which makes their order and their overlap with other
 * reads visible.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { RequestError } from '#core/requests/request-error';
import { openedRecord, type OpenedRecord, type ReadRecord } from './opened-record';

interface Person {
  name: string;
  favorite?: boolean;
  phone?: string;
}

/** Opens the details of "Ana". The test answers the requests. */
function open() {
  const choice = signal('Ana');
  const reads = new Map<string, Subject<ReadRecord<Person>>>();
  const opened = TestBed.runInInjectionContext(() =>
    openedRecord<string, Person>({
      choice,
      // Gives the name alone, so a phone in the record proves that the read has arrived.
      known: (name) => ({ name }),
      read: (name) => {
        // Each read replaces the subject of the same name, so after a reload the map holds the new
        // request, not the finished one.
        reads.set(name, new Subject());
        return reads.get(name)!;
      },
    }),
  );
  const answer = async (name: string, more: Partial<Person> = {}): Promise<void> => {
    // The resource starts its read in an effect. Without this tick the map would have no subject
    // to answer yet.
    TestBed.tick();
    reads.get(name)!.next({ record: { name, phone: '1', ...more }, accessLevel: 'read_write' });
    reads.get(name)!.complete();
    await settled();
  };
  return { choice, reads, opened, answer };
}

/**
 * A timeout runs after the promise callbacks that are already queued, including those they queue
 * in turn.
 */
const settled = (): Promise<void> => new Promise((done) => setTimeout(done));

/** Starts a change that the test accepts or refuses. */
function change(opened: OpenedRecord<Person>, changes: Partial<Person>) {
  const saving = new Subject<unknown>();
  // A refusal becomes the resolved value, so a test can compare it and no rejection stays
  // unhandled.
  const outcome = opened.change(changes, () => saving).catch((reason: unknown) => reason);
  return {
    outcome,
    // One emission is enough, since the save is awaited with firstValueFrom.
    succeed: () => saving.next(undefined),
    fail: () => saving.error('refused'),
  };
}

describe('openedRecord', () => {
  it('shows the known part until the record is read, and drops the read of an earlier choice', async () => {
    const { choice, reads, opened, answer } = open();
    TestBed.tick();
    expect([opened.record(), opened.whole()]).toEqual([{ name: 'Ana' }, false]);
    choice.set('Bia');
    TestBed.tick();
    expect(opened.record()).toEqual({ name: 'Bia' });
    // Nobody listens to Ana's subject any more, so a late answer couldn't overwrite Bia.
    expect(reads.get('Ana')!.observed).toBe(false);
    await answer('Bia');
    expect([opened.record(), opened.accessLevel()]).toEqual([{ name: 'Bia', phone: '1' }, 'read_write']);
  });

  it('can read again after a failure', async () => {
    const { reads, opened, answer } = open();
    TestBed.tick();
    reads.get('Ana')!.error(new Error('offline'));
    await settled();
    expect([opened.record(), opened.failure()]).toEqual([{ name: 'Ana' }, new Error('offline')]);
    opened.readAgain();
    await answer('Ana');
    expect([opened.whole(), opened.failure()]).toEqual([true, undefined]);
  });

  it('keeps the record if it cannot be read again, unless it is gone', async () => {
    const { reads, opened, answer } = open();
    await answer('Ana');
    const fail = async (status: number): Promise<boolean> => {
      opened.readAgain();
      TestBed.tick();
      reads.get('Ana')!.error(new RequestError(status, ''));
      await settled();
      return opened.whole();
    };
    // Statuses 0 and 500 fall back to the record already shown. 404 comes last because it leaves
    // no whole record for another round to keep.
    expect([await fail(0), await fail(500), await fail(404)]).toEqual([true, true, false]);
  });

  it("reads a refused record again when the user's rights change", async () => {
    const { reads, opened, answer } = open();
    TestBed.tick();
    reads.get('Ana')!.error(new Error('no right'));
    await settled();
    TestBed.inject(PermissionStoreService).rulesChanged.next();
    await answer('Ana');
    expect(opened.whole()).toBe(true);
  });

  it('shows changes at once, and undoes refused ones', async () => {
    const { opened, answer } = open();
    await answer('Ana', { favorite: false });
    // Both favorite changes wait in the unsaved list and are laid over the stored record in order,
    // so the later false wins.
    const [star, unstar] = [change(opened, { favorite: true }), change(opened, { favorite: false })];
    const phone = change(opened, { phone: '2' });
    expect(opened.record()).toEqual({ name: 'Ana', favorite: false, phone: '2' });
    // A save is subscribed only in a promise callback, and a subject doesn't repeat its values:
    // succeeding before this wait would be lost.
    await settled();
    star.succeed();
    await settled();
    unstar.fail();
    expect(await unstar.outcome).toBe('refused');
    // The accepted true is now stored, so dropping the refused false uncovers true, not the false
    // that was read at first.
    expect(opened.record()).toEqual({ name: 'Ana', favorite: true, phone: '2' });
    await settled();
    phone.fail();
    await phone.outcome;
    expect(opened.record()).toEqual({ name: 'Ana', favorite: true, phone: '1' });
  });

  it('does not apply a change to another record that was opened meanwhile', async () => {
    const { choice, opened, answer } = open();
    await answer('Ana');
    const star = change(opened, { favorite: true });
    choice.set('Bia');
    await answer('Bia');
    star.succeed();
    // The promise still resolves with Ana's record as it was when the change began, plus the
    // change, while Bia's stays untouched.
    expect(await star.outcome).toEqual({ name: 'Ana', phone: '1', favorite: true });
    expect(opened.record()).toEqual({ name: 'Bia', phone: '1' });
  });
});
