import { ApplicationRef, inject } from '@angular/core';

/**
 * Each block of a form edits its own copy of the record and gets the edits of other blocks with the next change
 * detection. A block that handles an answer of the server must call the returned function first; otherwise it could
 * overwrite what the user has just typed elsewhere. Call `catchUp` in an injection context.
 */
export function catchUp(): () => void {
  const app = inject(ApplicationRef);
  return () => app.tick();
}

/**
 * Does the same before each press and each typed character, because several of them may wait while the page is busy.
 * Leaves out events that rendering itself can cause, such as `change`: it can't start again within them.
 */
export function catchUpBeforeInput(): void {
  const app = inject(ApplicationRef);
  // A checkbox has changed before its `click` arrives, and rendering an earlier change would undo that. So render at
  // `mouseup`, too, but not at `mousedown`: a button that moves before the release gets no click.
  for (const type of ['mouseup', 'click', 'keydown', 'beforeinput'])
    addEventListener(type, ({ isTrusted }) => isTrusted && app.tick(), { capture: true });
}

/**
 * Leaves the field that the user types in, because a short year counts only then. iPhones keep the field open during a
 * tap on a button. Call `leaveOpenField` in an injection context.
 */
export function leaveOpenField(): () => void {
  const render = catchUp();
  return () => {
    if (!(document.activeElement instanceof HTMLInputElement)) return;
    document.activeElement.blur();
    render();
  };
}
