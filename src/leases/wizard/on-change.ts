import { effect, type Injector, untracked } from '@angular/core';

/**
 * Calls `run` when the JSON of `watched()` changes, not for its first value. Effects run late: callers that can't wait
 * call the returned function to check at once.
 */
export function onChange(watched: () => unknown, run: () => void, injector: Injector): () => void {
  let last = JSON.stringify(untracked(watched));
  const look = (): void => {
    const now = JSON.stringify(watched());
    if (now === last) return;
    last = now;
    untracked(run);
  };
  effect(look, { injector });
  return look;
}
