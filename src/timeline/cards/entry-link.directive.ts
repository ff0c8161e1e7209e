/*
 * Turns any element into a link to a record or into a trigger for a function. One computed target
 * drives the style, the role, the tab stop and the click, so an element without a target looks and
 * acts like plain text.
 */
import { computed, Directive, inject, input } from '@angular/core';
import type { Destination } from '#core/navigation/destination';
import type { ScreenName } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { agreementRights } from '#core/user/agreement-rights';
import { LARGE } from '#core/navigation/modal-sizes';

const AGREEMENTS: readonly ScreenName[] = ['leases-page', 'contracts-page', 'InvoiceDetailsComponent'];

/** Links a text or picture to a record. Unlike a button, the text can wrap with its sentence. */
@Directive({
  selector: '[entryLink]',
  host: {
    '[class.text-link]': '!!target()',
    '[style.cursor]': 'target() ? "pointer" : "auto"',
    '[attr.role]': 'target() ? "link" : null',
    '[attr.tabindex]': 'target() ? 0 : null',
    '(click)': 'follow($event)',
    '(keydown.enter)': 'follow($event)',
  },
})
export class EntryLinkDirective {
  /** The screen to open, or a function to call. */
  readonly entryLink = input<Destination | (() => void)>();

  readonly #navigation = inject(Navigation);
  readonly #mayReadAgreements = agreementRights().read;
  /**
   * Agreement screens lose their target while the user may not read agreements. Functions and
   * other destinations pass unchanged.
   */
  protected readonly target = computed(() => {
    const target = this.entryLink();
    return typeof target === 'object' && AGREEMENTS.includes(target.name) && !this.#mayReadAgreements()
      ? undefined
      : target;
  });

  protected async follow(event: Event): Promise<void> {
    // An `entry-card` around the link listens for clicks too and skips only `a` and `button`
    // elements, so without this the card could open as well. It runs even when there is no target.
    event.stopPropagation();
    const target = this.target();
    if (!target) return;
    if (typeof target === 'function') target();
    else if (target.name === 'InvoiceDetailsComponent')
      await this.#navigation.openModal(target.name, target.params as never, LARGE);
    else if (await this.#navigation.makeRoom()) await this.#navigation.push(target.name, target.params);
  }
}
