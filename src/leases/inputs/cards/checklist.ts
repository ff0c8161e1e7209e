import { signal } from '@angular/core';
import { keepAgency } from '#core/requests/keep-agency';
import type { LeaseChecklistItem as Step } from '../../lease';

/** Ticks that follow each other are saved together. */
const PAUSE = 500;

export function progressPercentage(steps: readonly Step[]): number {
  return steps.length ? Math.round((100 * steps.filter((step) => step.checked).length) / steps.length) : 0;
}

/** The steps as they are stored `now`, with what was ticked here: a colleague may have ticked others since they were shown. */
export function withTicks(now: readonly Step[], shown: readonly Step[], ticked: readonly Step[]): Step[] {
  if (!now.length) return [...ticked];
  const changed = new Map(
    ticked.filter((step, i) => step.checked !== shown[i]?.checked).map((s) => [s.name, s.checked]),
  );
  return now.map((step) => ({ ...step, checked: changed.get(step.name) ?? step.checked }));
}

/** A checklist whose ticks aren't saved yet. Whoever leaves the record, or is about to read it again, calls `flush`. */
export class PendingTicks {
  readonly #steps = signal<Step[] | undefined>(undefined);
  #save?: () => Promise<unknown>;
  #timer?: ReturnType<typeof setTimeout>;
  #saving: Promise<unknown> = Promise.resolve();

  /** What is to be shown instead of the record's own. */
  readonly steps = this.#steps.asReadonly();

  /** `save` belongs to the record that was ticked; it shows the steps from then on, and tells of its own failure. */
  hold(steps: Step[], save: (steps: Step[]) => Promise<unknown>): void {
    this.#steps.set(steps);
    const here = keepAgency();
    this.#save = () => here(() => save(steps));
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.flush(), PAUSE);
  }

  /** Resolves when the server has answered for all ticks. */
  flush(): Promise<unknown> {
    clearTimeout(this.#timer);
    this.#saving = this.#save?.() ?? this.#saving;
    this.#save = undefined;
    this.#steps.set(undefined);
    return this.#saving;
  }
}
