import type { Dialogs } from '#core/dialogs/dialogs.service';
import { type RecurrenceScope, recurrenceScopes } from '../calendar-enums';

/** Asks which items of a series to change or delete. Resolves with undefined when the user cancels. */
export function askScope(dialogs: Dialogs, action: 'edit' | 'delete'): Promise<RecurrenceScope | undefined> {
  const text =
    action === 'delete'
      ? { title: 'recurring_scope_delete', yes: 'delete', danger: true }
      : { title: 'recurring_scope_edit', yes: 'save' };
  const choices = recurrenceScopes.map((value) => ({ value, name: `recurring_delete_${value}` }));
  return dialogs.choose<RecurrenceScope>(text, choices, 'this');
}
