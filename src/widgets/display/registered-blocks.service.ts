import { inject, Injectable, type Signal, signal } from '@angular/core';
import { Registry } from '#core/navigation/registry';

/** Which blocks there are, so that nothing leads to one that no area has registered. */
@Injectable({ providedIn: 'root' })
export class RegisteredBlocks {
  readonly #registry = inject(Registry);
  readonly #known = new Map<string, Signal<boolean>>();

  /** Signals that read it follow: the registry tells of a block only once its code is there. */
  has(name: string): boolean {
    let known = this.#known.get(name);
    if (!known) {
      const found = signal(false);
      known = found;
      this.#known.set(name, known);
      void this.#registry.block(name).then(
        (block) => found.set(!!block),
        // It couldn't be loaded now; whoever asks next tries again.
        () => this.#known.delete(name),
      );
    }
    return known();
  }
}
