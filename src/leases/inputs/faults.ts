import type { ValidationError } from '@angular/forms/signals';

/** A reason why the user can't leave a step: a translation key, and the name of the field at fault. */
export interface Fault {
  message: string;
  at?: string;
}

export type FieldErrors = readonly ValidationError.WithOptionalFieldTree[];

const NONE: FieldErrors = [];

/** Takes rules as [is broken, message, field] and returns a fault for each broken one. */
export function faultsOf(rules: readonly (readonly [unknown, string, string?])[]): Fault[] {
  return rules.filter(([broken]) => broken).map(([, message, at]) => ({ message, at }));
}

/**
 * Returns a function that gives each field its first fault. Keep the function in a `computed`, so that the arrays stay
 * the same.
 */
export function errorsByField(faults: readonly Fault[]): (at: string) => FieldErrors {
  const known = new Map(faults.toReversed().map(({ at, message }) => [at, [{ kind: 'rule', message }]]));
  return (at) => known.get(at) ?? NONE;
}
