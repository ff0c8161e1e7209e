/*
 * Draws one item as a picture or icon beside a column of words, and leaves out each part that has
 * no value. A deal without a picture gets an icon, and all other items go through the profile
 * image. Prices of 0 are hidden, which suits cardOf, as it turns missing prices into 0. The card
 * changes nothing itself: its only way out is the event of the remove button.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { ChatMessageItem } from '../chat-message';

/** The card of a property, deal or contact in a message. */
@Component({
  selector: 'proposal-item',
  imports: [ProfileImageComponent, TranslatePipe, ValueFormatPipe],
  host: { class: 'proposal-item' },
  template: `
    @let item = messageItem();
    @if (item.type === 'deal' && !item.profile_image_url) {
      <i class="icon deal" aria-hidden="true">monetization_on</i>
    } @else {
      <profile-image [profileImageUrl]="item.profile_image_url" [isProperty]="item.type === 'property'" />
    }
    <span class="words">
      @if (resultProposalTitle()) {
        <span class="top">
          <small class="heading">{{ resultProposalTitle() | translate }}</small>
          @if (enableRemoveProposal()) {
            <button
              type="button"
              class="icon-button touch-area"
              [attr.aria-label]="'remove' | translate"
              (click)="proposalRemoved.emit(true)"
            >
              <i class="icon" aria-hidden="true">close</i>
            </button>
          }
        </span>
      }
      @if (item.title !== 'contact_request_refused') {
        <b>{{ item.title }}</b>
      }
      @if (item.sale_value) {
        <span
          >{{ item.sale_value | valueFormat: 'currency' }} <small>{{ 'sale' | translate }}</small></span
        >
      }
      @if (item.rental_value) {
        <span
          >{{ item.rental_value | valueFormat: 'currency' }}
          <small>{{ (item.vacation_rental ? 'price_by_night' : 'leasing') | translate }}</small></span
        >
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 8px 12px 8px 8px;
      border-radius: var(--corner);
      background: var(--inset, var(--field));
      text-align: start;
      overflow-wrap: anywhere;
    }
    profile-image.property {
      --size: 64px;
    }
    .deal {
      box-sizing: content-box;
      padding: 8px;
      border-radius: 50%;
      background: var(--good-ground);
      color: var(--good);
      font-size: 24px;
    }
    .words {
      display: grid;
      flex: 1;
    }
    .top {
      display: flex;
      align-items: center;
      gap: 4px;
    }
    .top button {
      --button: 24px;
      font-size: 18px;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
    }
    .heading {
      color: var(--heading, var(--ink-second));
      font-weight: 550;
    }
  `,
})
export class ProposalItemComponent {
  /**
   * The title 'contact_request_refused' is a key and not a name, so the card doesn't print it.
   * With vacation_rental set, the rental value is labelled as a price by night.
   */
  readonly messageItem = input.required<ChatMessageItem>();
  /**
   * A translation key. With '' the whole heading row is gone, including the remove button.
   */
  readonly resultProposalTitle = input('');
  /**
   * Takes effect only together with a heading, because the remove button sits in that row.
   */
  readonly enableRemoveProposal = input(false);
  /**
   * Emits true for each click on the remove button. The card stays as it is until its parent takes
   * it away or changes its inputs.
   */
  readonly proposalRemoved = output<true>();
}
