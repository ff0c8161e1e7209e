import { contactRefusals } from '#contacts/server-refusals';
import { leaseRefusals } from '#leases/server-refusals';

/** Of an earlier state of a record, which can't come back. */
export const restoringRefusals = {
  ...contactRefusals,
  ...leaseRefusals,
  contactIsDeleted: 'it is necessary to restore contact first.',
} as const;
