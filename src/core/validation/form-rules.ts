import { type SchemaPath, validate } from '@angular/forms/signals';

/** For a form's schema: the confirmation must repeat the new password. */
export function confirmPassword(password: SchemaPath<string>, confirmation: SchemaPath<string>): void {
  validate(confirmation, ({ value, valueOf }) =>
    value() && value() !== valueOf(password) ? { kind: 'validateInput', message: 'passwords_differ' } : undefined,
  );
}
