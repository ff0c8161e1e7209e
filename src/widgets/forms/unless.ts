import type { ValidationError } from '@angular/forms/signals';

/** Returns the error that `validate` expects, unless the value is valid. */
export const unless = (sound: boolean, message: string): ValidationError | undefined =>
  sound ? undefined : { kind: message, message };
