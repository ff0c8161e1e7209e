import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { ChatMessageItem } from '../chat-message';

/** The card of a property, deal or contact that a message carries. */
@Component({
  selector: 'proposal-item',
  imports: [ProfileImageComponent, TranslatePipe, ValueFormatPipe],
  host: { class: 'proposal-item' },
  template: `
    @let item = messageItem();
    <profile-image
      [profileImageUrl]="item.profile_image_url"
      [letterProfileImage]="letter()"
      [isProperty]="item.type === 'property'"
      [showIconMoney]="item.type === 'deal'"
    />
    <span class="words">
      @if (resultProposalTitle()) {
        <small>{{ resultProposalTitle() | translate }}</small>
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
          >{{ item.rental_value | valueFormat: 'currency' }} <small>{{ 'leasing' | translate }}</small></span
        >
      }
    </span>
    @if (enableRemoveProposal()) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'remove' | translate"
        (click)="proposalRemoved.emit(true)"
      >
        <i class="icon" aria-hidden="true">close</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 8px 12px;
      border-radius: var(--corner);
      background: var(--field);
      text-align: start;
    }
    .words {
      display: grid;
      flex: 1;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
    }
  `,
})
export class ProposalItemComponent {
  readonly messageItem = input.required<ChatMessageItem>();
  readonly resultProposalTitle = input('');
  readonly enableRemoveProposal = input(false);
  readonly proposalRemoved = output<true>();

  protected readonly letter = computed(() => {
    const { type, title, status } = this.messageItem();
    return type === 'property' || type === 'deal' || status === 'refused' ? '' : title.charAt(0);
  });
}
