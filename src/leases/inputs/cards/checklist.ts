import { signal } from '@angular/core';
import { keepAgency } from '#core/requests/keep-agency';
import type { LeaseChecklistItem as Step } from '../../lease';

/** Debounce in milliseconds: ticks in quick succession are saved together. */
const PAUSE = 500;

export function progressPercentage(steps: readonly Step[]): number {
  return steps.length ? Math.round((100 * steps.filter((step) => step.checked).length) / steps.length) : 0;
}

/** Applies the user's ticks to the steps as they are stored now, since colleagues may have ticked others meanwhile. */
export function withTicks(now: readonly Step[], shown: readonly Step[], ticked: readonly Step[]): Step[] {
  if (!now.length) return [...ticked];
  const changed = new Map(
    ticked.filter((step, i) => step.checked !== shown[i]?.checked).map((s) => [s.name, s.checked]),
  );
  return now.map((step) => ({ ...step, checked: changed.get(step.name) ?? step.checked }));
}

/** Ticks that aren't saved yet. Call `flush` before leaving the record or reading it again. */
export class PendingTicks {
  readonly #steps = signal<Step[] | undefined>(undefined);
  #save?: () => Promise<unknown>;
  #timer?: ReturnType<typeof setTimeout>;
  #saving: Promise<unknown> = Promise.resolve();

  /** The steps to show while they aren't saved. */
  readonly steps = this.#steps.asReadonly();

  /** `save` must keep showing the steps, and report its own failure. */
  hold(steps: Step[], save: (steps: Step[]) => Promise<unknown>): void {
    this.#steps.set(steps);
    const here = keepAgency();
    this.#save = () => here(() => save(steps));
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.flush(), PAUSE);
  }

  /** Saves pending ticks. Resolves when the server has answered. */
  flush(): Promise<unknown> {
    clearTimeout(this.#timer);
    this.#saving = this.#save?.() ?? this.#saving;
    this.#save = undefined;
    this.#steps.set(undefined);
    return this.#saving;
  }
}
