import { DestroyRef, inject } from '@angular/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { FormWrites } from '#core/requests/form-writes.service';

export interface TypedForm {
  isChanged: () => boolean;
  /** While true, the screen can't be closed, and failed requests keep their idempotency key for the next attempt. */
  isSaving?: () => boolean;
  /** The record on the screen, for forms that edit several. */
  draft?: () => unknown;
  /** The result for the opener when the user leaves without saving; undefined by default. */
  leftWith?: () => unknown;
}

const QUESTION = {
  title: 'leave_without_saving',
  message: 'leave_without_saving_text',
  yes: 'discard',
  no: 'keep_editing',
  danger: true,
};

/**
 * Asks before unsaved changes are lost, when the user closes the screen or the window. Call it in the constructor of
 * the form's screen.
 */
export function keepTyped({ isChanged, isSaving = () => false, draft, leftWith = () => undefined }: TypedForm): void {
  const [screen, dialogs] = [inject(Screen), inject(Dialogs)];
  inject(FormWrites).follow({ isChanged, isSaving, draft }, inject(DestroyRef));
  screen.mayClose = async () => {
    if (isSaving()) return false;
    if (isChanged() && !(await dialogs.confirm(QUESTION))) return false;
    const result = leftWith();
    // Closes the screen with the result, so the navigation must not close it again.
    if (result !== undefined) screen.close(result);
    return result === undefined;
  };
  const warn = (event: Event): void => {
    if (isChanged()) event.preventDefault();
  };
  addEventListener('beforeunload', warn);
  inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', warn));
}
