/*
 * Puts the card of the item into a button that opens the property through items.showProperty, and
 * tells that call whether the reader sent the message. Projected content follows below the button.
 */
import { Component, input } from '@angular/core';
import type { CurrentUser } from '#core/user/user-profile';
import { CarryingMessage } from './carrying-message';
import { ProposalItemComponent } from './proposal-item.component';

/** A shared property. */
@Component({
  selector: 'property-message',
  imports: [ProposalItemComponent],
  template: `
    <button type="button" class="open" (click)="items.showProperty(item(), message().userFrom === user()?.uid)">
      <proposal-item [messageItem]="item()" />
    </button>
    <ng-content />
  `,
  styleUrl: './carried.css',
})
export class PropertyMessageComponent extends CarryingMessage {
  /**
   * While it is undefined, a message with a sender counts as someone else's.
   */
  readonly user = input<CurrentUser>();
}
