import { DestroyRef, inject } from '@angular/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { FormWrites } from '#core/requests/form-writes.service';

export interface TypedForm {
  isChanged: () => boolean;
  /** While the record is on its way nobody leaves; and what fails meanwhile is made only once when it is saved again. */
  isSaving?: () => boolean;
  /** The one that is on the screen, where the form keeps several. */
  draft?: () => unknown;
  /** What the opener hears when the form is left without saving; by default nothing. */
  leftWith?: () => unknown;
}

const QUESTION = {
  title: 'leave_without_saving',
  message: 'leave_without_saving_text',
  yes: 'discard',
  no: 'keep_editing',
  danger: true,
};

/** Asks before changes are lost: when the form is left, and when the window is. To be called in the constructor of the form's screen. */
export function keepTyped({ isChanged, isSaving = () => false, draft, leftWith = () => undefined }: TypedForm): void {
  const [screen, dialogs] = [inject(Screen), inject(Dialogs)];
  inject(FormWrites).follow({ isChanged, isSaving, draft }, inject(DestroyRef));
  screen.mayClose = async () => {
    if (isSaving()) return false;
    if (isChanged() && !(await dialogs.confirm(QUESTION))) return false;
    const result = leftWith();
    // With a result the screen closes by itself.
    if (result !== undefined) screen.close(result);
    return result === undefined;
  };
  const warn = (event: Event): void => {
    if (isChanged()) event.preventDefault();
  };
  addEventListener('beforeunload', warn);
  inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', warn));
}
