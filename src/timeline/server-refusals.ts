import { contactRefusals } from '#contacts/server-refusals';
import { leaseRefusals } from '#leases/server-refusals';

/** Why an earlier state of a record can't be restored. */
export const restoringRefusals = {
  ...contactRefusals,
  ...leaseRefusals,
  contactIsDeleted: 'it is necessary to restore contact first.',
} as const;
