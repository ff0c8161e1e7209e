/*
 * Shows a contact request and lets its reader accept or refuse it. An answer goes to
 * `changeStatus`, which builds the new item, has the inherited `change` store it in the message
 * and then tells the parent. `own` separates the two sides: the sender gets no answer buttons and
 * can open the contact only once the request is accepted.
 */
import { Component, computed, input, output } from '@angular/core';
import type { UserProfile } from '#core/user/user-profile';
import type { ChatMessageItem } from '../chat-message';
import { AnswerButtonsComponent } from './answer-buttons.component';
import { CarryingMessage } from './carrying-message';
import type { ProposalAnswer } from './chat-items.service';
import { readSharedContact } from './message-rules';
import { ProposalItemComponent } from './proposal-item.component';

const TITLES = { pending: 'contact_request', accepted: 'contact_request_accepted', refused: 'contact_request_refused' };

/** A request to work with one of the reader's contacts. */
@Component({
  selector: 'contact-message-item',
  imports: [AnswerButtonsComponent, ProposalItemComponent],
  template: `
    <button
      type="button"
      class="open"
      [class]="item().status"
      [disabled]="own() && item().status !== 'accepted'"
      (click)="items.openContact(item().type, item().itemCode)"
    >
      <proposal-item [resultProposalTitle]="title()" [messageItem]="card()" />
      <ng-content />
    </button>
    @if (item().status === 'pending' && !own()) {
      <answer-buttons [busy]="busy()" (answered)="changeStatus($event)" />
    }
  `,
  styleUrl: './carried.css',
})
export class ContactMessageItemComponent extends CarryingMessage {
  readonly userUid = input<string>();
  readonly userToTalk = input<UserProfile>();
  readonly updateStatus = output<ProposalAnswer>();

  protected readonly own = computed(() => this.message().userFrom === this.userUid());
  /**
   * A missing status counts as pending.
   */
  protected readonly title = computed(() => TITLES[this.item().status ?? 'pending']);
  /** The sender of the request must not see who the contact is. */
  protected readonly card = computed((): ChatMessageItem => {
    const item = this.item();
    // The reader sees the name from `object` until the request is accepted. If no contact can be
    // read from it, the item's own title stays.
    const asked = this.own() || item.status === 'accepted' ? undefined : readSharedContact(item.object);
    if (!asked) return item;
    return {
      ...item,
      title: asked.fullname || asked.name || item.title,
      profile_image_url: asked.profile_image_url ?? '',
    };
  });

  protected async changeStatus(status: ProposalAnswer): Promise<void> {
    // Accepting shares the contact and needs `userToTalk`; without it the call throws and `change`
    // shows the notice. Refusing only rewrites the item.
    const answer = async (): Promise<ChatMessageItem> =>
      status === 'accepted'
        ? (await this.items.contacts()).acceptRequest(this.item(), this.userToTalk())
        : { ...this.item(), status, title: 'contact_request_refused', profile_image_url: '' };
    // `change` gives false after a failure or while another change runs, so the parent hears only
    // of stored answers.
    if (await this.change(answer, 'chat_answer_error')) this.updateStatus.emit(status);
  }
}
