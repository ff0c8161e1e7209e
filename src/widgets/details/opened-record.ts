import { computed, inject, linkedSignal, type Signal, untracked } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, type Observable } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { keepAgency } from '#core/requests/keep-agency';

/** A record as its service reads it, with what the user may do to it. */
export interface ReadRecord<T> {
  record: T;
  accessLevel?: string;
}

export interface OpenedRecordOptions<C, T> {
  /** Who was chosen. Every other choice is read at once, and the read under way for the one before is cancelled. */
  choice: Signal<C>;
  /** What is known of the choice without reading, such as the tapped row. */
  known: (choice: C) => T | undefined;
  read: (choice: C) => Observable<ReadRecord<T>>;
}

/** The record that a details screen shows. */
export interface OpenedRecord<T> {
  /** What is known first, then the whole record, both with the changes that are still being saved. */
  readonly record: Signal<T | undefined>;
  /** Whether the whole record is there. Until then nobody can change it. */
  readonly whole: Signal<boolean>;
  readonly accessLevel: Signal<string | undefined>;
  /** Why the record couldn't be read. */
  readonly failure: Signal<unknown>;
  readAgain(): void;
  /** Puts the record that a form has saved in the place of the old one; one that was read anew may bring another level. */
  replace(record: T, accessLevel?: string): void;
  /**
   * Shows the change at once and saves it; what the service refuses is taken back. Resolves with the
   * changed record, also when another one is open by then.
   */
  change(changes: Partial<T>, save: () => Observable<unknown>): Promise<T>;
}

/** Reads the chosen record for as long as the screen that asks is there. What was changed is saved even after that. */
export function openedRecord<C, T extends object>({ choice, known, read }: OpenedRecordOptions<C, T>): OpenedRecord<T> {
  const reading = rxResource({ params: choice, stream: ({ params }) => read(params) });
  const whole = computed(() => (reading.hasValue() ? reading.value() : undefined));
  const unsaved = linkedSignal<C, readonly Partial<T>[]>({ source: choice, computation: () => [] });
  const record = computed(() => {
    const stored = whole()?.record ?? known(choice());
    return stored && unsaved().reduce<T>((changed, changes) => ({ ...changed, ...changes }), stored);
  });
  const keep = (changed: (record: T) => T): void =>
    reading.update((answer) => answer && { ...answer, record: changed(answer.record) });
  /** Changes reach the service in the order in which they were made. */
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
