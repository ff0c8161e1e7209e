/*
 * Shows the picker inside a screen and turns its two outputs into the one result the screen closes
 * with. The inputs go straight through to the picker, some under another name: `pageFiltered`
 * marks the selected list, and `propertyPending` arrives there as `countPending`.
 */
import { Component, inject, input } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { SmartListEntry, SmartListSource } from './smart-list-catalog.service';
import { SmartListComponent } from './smart-list.component';

/** The picker of smart lists as a modal. Closes with the chosen list, or false when the user cancels. */
@Component({
  selector: 'smart-list-modal',
  imports: [SmartListComponent],
  template: `
    <smart-list
      [sourcePage]="sourcePage()"
      [selectedSmartListFilter]="pageFiltered()"
      [proposalsPending]="proposalsPending()"
      [countPending]="propertyPending()"
      (onSelect)="select($event)"
      (onClose)="close()"
    />
  `,
})
export class SmartListModalComponent {
  readonly pageFiltered = input<string | null>();
  readonly sourcePage = input.required<SmartListSource>();
  readonly proposalsPending = input<number>();
  readonly propertyPending = input<number>();
  readonly screen = inject<Screen<SmartListEntry | false>>(Screen);

  select(entry: SmartListEntry): void {
    this.screen.close(entry);
  }

  /**
   * `false` is distinct from every entry, so the opener can tell cancelling from a choice.
   */
  close(): void {
    this.screen.close(false);
  }
}
