import { Directive, inject, input } from '@angular/core';
import type { Destination } from '#core/navigation/destination';
import { Navigation } from '#core/navigation/navigation.service';
import { LARGE } from '../modal-sizes';

/** Words or a picture in a card that lead to a record. Unlike a button it breaks across lines with its sentence. */
@Directive({
  selector: '[entryLink]',
  host: {
    '[class.text-link]': '!!entryLink()',
    '[style.cursor]': 'entryLink() ? "pointer" : "auto"',
    '[attr.role]': 'entryLink() ? "link" : null',
    '[attr.tabindex]': 'entryLink() ? 0 : null',
    '(click)': 'follow($event)',
    '(keydown.enter)': 'follow($event)',
  },
})
export class EntryLinkDirective {
  /** A screen, or what happens in its place. */
  readonly entryLink = input<Destination | (() => void)>();

  readonly #navigation = inject(Navigation);

  protected async follow(event: Event): Promise<void> {
    event.stopPropagation();
    const target = this.entryLink();
    if (!target) return;
    if (typeof target === 'function') target();
    else if (target.name === 'InvoiceDetailsComponent')
      await this.#navigation.openModal(target.name, target.params as never, LARGE);
    else if (await this.#navigation.makeRoom()) await this.#navigation.push(target.name, target.params);
  }
}
