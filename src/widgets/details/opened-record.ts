import { computed, inject, linkedSignal, type Signal, untracked } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, type Observable, of } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { keepAgency } from '#core/requests/keep-agency';
import { RequestError } from '#core/requests/request-error';

/** A record, and the user's access level on it. */
export interface ReadRecord<T> {
  record: T;
  accessLevel?: string;
}

export interface OpenedRecordOptions<C, T> {
  /** Which record is shown. A new choice is read at once and cancels the read of the one before. */
  choice: Signal<C>;
  /** What is already known of the record, such as its row in the list. Shown until the record is read. */
  known: (choice: C) => T | undefined;
  read: (choice: C) => Observable<ReadRecord<T>>;
}

export interface OpenedRecord<T> {
  /** The known part first, then the whole record; both include changes that are still being saved. */
  readonly record: Signal<T | undefined>;
  /** Whether the record has been read. Until then it can't be changed. */
  readonly whole: Signal<boolean>;
  readonly accessLevel: Signal<string | undefined>;
  /** Why there is no whole record. */
  readonly failure: Signal<unknown>;
  readAgain(): void;
  /** Replaces the record after a form has saved it. Pass `accessLevel` if the record was read again. */
  replace(record: T, accessLevel?: string): void;
  /**
   * Shows the change at once and saves it; undoes it when the service refuses. Resolves with the changed record, even
   * if another one has been opened by then.
   */
  change(changes: Partial<T>, save: () => Observable<unknown>): Promise<T>;
}

/**
 * Reads the chosen record until the screen is closed. Changes are saved even after that. If the record can't be read
 * again, the shown one stays, unless it was deleted or the user may no longer read it.
 */
export function openedRecord<C, T extends object>({ choice, known, read }: OpenedRecordOptions<C, T>): OpenedRecord<T> {
  const reading = rxResource({
    params: choice,
    stream: ({ params }) =>
      read(params).pipe(
        catchError((error: unknown) => {
          const shown = untracked(whole);
          if (!shown || [403, 404].includes(RequestError.from(error).status)) throw error;
          return of(shown);
        }),
      ),
  });
  const whole: Signal<ReadRecord<T> | undefined> = computed(() => (reading.hasValue() ? reading.value() : undefined));
  const unsaved = linkedSignal<C, readonly Partial<T>[]>({ source: choice, computation: () => [] });
  const record = computed(() => {
    const stored = whole()?.record ?? known(choice());
    return stored && unsaved().reduce<T>((changed, changes) => ({ ...changed, ...changes }), stored);
  });
  const keep = (changed: (record: T) => T): void =>
    reading.update((answer) => answer && { ...answer, record: changed(answer.record) });
  /** Saves changes one after the other, in the order in which the user made them. */
  let last: Promise<unknown> = Promise.resolve();
  const { rulesChanged } = inject(PermissionStoreService);
  rulesChanged.pipe(takeUntilDestroyed()).subscribe(() => reading.reload());

  return {
    record,
    whole: computed(() => !!whole()),
    accessLevel: computed(() => whole()?.accessLevel),
    failure: reading.error,
    readAgain: () => void reading.reload(),
    replace: (saved, level) =>
      reading.update((answer) => answer && { record: saved, accessLevel: level ?? answer.accessLevel }),
    change: async (changes, save) => {
      const [chosen, before] = untracked(() => [choice(), record()!]);
      unsaved.update((all) => [...all, changes]);
      const here = keepAgency();
      const saving = last.then(() => here(() => firstValueFrom(save(), { defaultValue: undefined })));
      last = saving.catch(() => undefined);
      try {
        await saving;
        if (untracked(choice) === chosen) keep((stored) => ({ ...stored, ...changes }));
        return { ...before, ...changes };
      } finally {
        unsaved.update((all) => all.filter((other) => other !== changes));
      }
    },
  };
}
