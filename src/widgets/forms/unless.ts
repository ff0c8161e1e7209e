import type { ValidationError } from '@angular/forms/signals';

/** The mistake of a field that isn't sound, as `validate` takes it. */
export const unless = (sound: boolean, message: string): ValidationError | undefined =>
  sound ? undefined : { kind: message, message };
