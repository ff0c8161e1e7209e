/*
 * Holds the validation rules of the contact form and a helper that flattens its configurable
 * fields. The exported rule functions attach validators to paths of the form's schema, and the
 * conditions read other values through `valueOf`, so a rule switches on or off as soon as the
 * contact's type or an entry's action changes. Faults are reported as a kind with an optional
 * message key.
 */
import {
  applyEach,
  type FieldTree,
  required,
  type RootFieldContext,
  schema,
  type SchemaPath,
  type SchemaPathTree,
  validate,
  validateTree,
} from '@angular/forms/signals';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import type { Contact, ContactLink } from '../contact';
import { fieldFault, needsValue } from './fields/field-faults';
import { repeatedKeys } from './fields/pix-keys';

/** The contact as a form tree. The form's blocks get it as their input. */
export type ContactForm = FieldTree<Contact>;

export function formFields(contact: ContactForm): FieldTree<CustomField>[] {
  const groups = contact.fields as FieldTree<FieldGroups>;
  // Flattens groups, rows and fields in this order: { a: [[x, y], [z]] } gives [x, y, z]. A
  // contact whose groups aren't loaded yet gives an empty list.
  return Object.keys(groups().value() ?? {}).flatMap((key) => [...groups[key]!].flatMap((row) => [...row]));
}

/** The server accepts only letters, blanks and these signs. */
const NAME = /^[\p{L}\p{M}\s.'’-]*$/u;

const fieldRules = schema<CustomField>((field) => {
  const value = field.value as SchemaPath<unknown>;
  required(value, { when: ({ valueOf }) => needsValue(valueOf(field)) });
  validate(value, ({ valueOf }) => {
    const message = fieldFault(valueOf(field));
    return message ? { kind: 'validateInput', message } : undefined;
  });
});

const linkRules = schema<ContactLink>((link) => {
  // A link needs a contact or a stored id of its own. One marked for deletion passes without
  // either.
  validate(link, ({ value }) =>
    value().contact_id || value().db_id || value().action === 'DELETE' ? undefined : { kind: 'required' },
  );
});

type ContactPath = SchemaPathTree<Contact>;
type When = (field: Pick<RootFieldContext<unknown>, 'valueOf'>) => boolean;

function requiredName(name: SchemaPath<string>, when: When): void {
  required(name, { when });
  // `required` accepts a text of blanks, so "  " is caught here. An empty text doesn't match the
  // pattern and gets only the fault of `required`.
  validate(name, (field) => (when(field) && /^\s+$/.test(field.value()) ? { kind: 'required' } : undefined));
}

export function nameRules(contact: ContactPath): void {
  const isOrganization: When = ({ valueOf }) => valueOf(contact.type) === 'organization';
  requiredName(contact.name, isOrganization);
  requiredName(contact.firstname, (field) => !isOrganization(field));
  requiredName(contact.lastname, (field) => !isOrganization(field));
  // The pattern also accepts an empty text, which leaves missing names to the rule above.
  // "Ana-Maria" passes, "Ana 2" fails.
  validate(contact.firstname, ({ value }) =>
    NAME.test(value()) ? undefined : { kind: 'pattern', message: 'set_only_first_name' },
  );
  validate(contact.lastname, ({ value }) =>
    NAME.test(value()) ? undefined : { kind: 'pattern', message: 'set_only_last_name' },
  );
}

/** Rules that the agency has set for its configurable fields. */
export function groupRules(contact: ContactPath): void {
  applyEach(contact.fields as SchemaPath<FieldGroups>, (rows) => applyEach(rows, (row) => applyEach(row, fieldRules)));
}

/** Rules for links, bank accounts and Pix keys. */
export function entryRules(contact: ContactPath): void {
  applyEach(contact.persons, linkRules);
  applyEach(contact.persons_associated, linkRules);
  // The bank form hides accounts marked "DELETE", so a fault in one of them would block saving
  // with nothing to correct on the screen.
  applyEach(contact.bank_data, (account) => {
    for (const name of ['bank_name', 'agency', 'account'] as const)
      required(account[name], { when: ({ valueOf }) => valueOf(account).action !== 'DELETE' });
  });
  // Puts each fault on the key input of its own row: index 2 marks the third key, not the whole
  // list.
  validateTree(contact.pix, ({ value, fieldTree }) =>
    repeatedKeys(value()).map((i) => ({
      kind: 'duplicate',
      message: 'duplicate_pix_key',
      fieldTree: fieldTree[i]!.pix_key,
    })),
  );
}
