import { type SchemaPath, validate } from '@angular/forms/signals';

/** Rule for a form's schema: the confirmation must equal the password. */
export function confirmPassword(password: SchemaPath<string>, confirmation: SchemaPath<string>): void {
  validate(confirmation, ({ value, valueOf }) =>
    value() && value() !== valueOf(password) ? { kind: 'validateInput', message: 'passwords_differ' } : undefined,
  );
}
