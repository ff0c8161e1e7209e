import type { Dialogs } from '#core/dialogs/dialogs.service';
import { type RecurrenceScope, recurrenceScopes } from '../calendar-enums';

/** Which items of a series a change or a deletion is meant for; nothing when the person backs out. */
export function askScope(dialogs: Dialogs, action: 'edit' | 'delete'): Promise<RecurrenceScope | undefined> {
  const text =
    action === 'delete'
      ? { title: 'recurring_scope_delete', yes: 'delete', danger: true }
      : { title: 'recurring_scope_edit', yes: 'save' };
  const choices = recurrenceScopes.map((value) => ({ value, name: `recurring_delete_${value}` }));
  return dialogs.choose<RecurrenceScope>(text, choices, 'this');
}
