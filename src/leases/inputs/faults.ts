import type { ValidationError } from '@angular/forms/signals';

/** What keeps somebody from leaving a step: a translation key, and the name of the field that shows it. */
export interface Fault {
  message: string;
  at?: string;
}

export type FieldErrors = readonly ValidationError.WithOptionalFieldTree[];

const NONE: FieldErrors = [];

/** Of rules given as [is broken, message, field], those that are broken, in their order. */
export function faultsOf(rules: readonly (readonly [unknown, string, string?])[]): Fault[] {
  return rules.filter(([broken]) => broken).map(([, message, at]) => ({ message, at }));
}

/** Tells what a field takes as `errors`: its first fault. Keep it in a `computed`, so that the lists stay the same. */
export function errorsByField(faults: readonly Fault[]): (at: string) => FieldErrors {
  const known = new Map(faults.toReversed().map(({ at, message }) => [at, [{ kind: 'rule', message }]]));
  return (at) => known.get(at) ?? NONE;
}
