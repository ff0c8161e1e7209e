/*
 * Shows the item of a message as a card and offers what the reader can do with it. The type,
 * status and sender decide the heading, whether the card opens, and whether there are answer
 * buttons or one to add a contact. Details of a property in a proposal are loaded separately and
 * laid over the item when they arrive. Answers and additions go to ChatItems through one runner,
 * which locks the buttons meanwhile and reports failures.
 */
import { Component, computed, inject, input, resource, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeService } from '#core/notices/notice.service';
import type { ChatMessage, ChatMessageItem } from '../chat-message';
import { type Answer, ChatItems } from './chat-items.service';
import { readSharedContact } from './message-rules';
import { ProposalItemComponent } from './proposal-item.component';

/**
 * Translation keys by message type, then by item status. Types or statuses without an entry, such
 * as a 'contact' or a pending 'resultProposal', end up as '' in heading, and the card then leaves
 * out its heading row.
 */
const HEADINGS: Partial<Record<string, Record<string, string>>> = {
  proposal: { pending: 'proposal_request', accepted: 'proposal_request', refused: 'proposal_request' },
  resultProposal: { accepted: 'chat_proposal_accepted', refused: 'chat_proposal_refused' },
  contactRequest: {
    pending: 'contact_request',
    accepted: 'contact_request_accepted',
    refused: 'contact_request_refused',
  },
};

/** A shared record, a proposal, its result or a contact request, with what the recipient can answer. */
@Component({
  selector: 'item-message',
  imports: [ProposalItemComponent, TranslatePipe],
  template: `
    <button type="button" class="open" [disabled]="!opens()" (click)="items.open(message(), item(), own())">
      <proposal-item [messageItem]="shown()" [resultProposalTitle]="heading()" />
    </button>
    @if (asks()) {
      <div class="row">
        <button type="button" class="button main" [disabled]="busy()" (click)="answer('accepted')">
          {{ 'accept' | translate }}
        </button>
        <button type="button" class="button danger" [disabled]="busy()" (click)="answer('refused')">
          {{ 'refuse' | translate }}
        </button>
      </div>
    } @else if (isPartners()) {
      @if (item().added) {
        <small>{{ 'contact_added' | translate }}</small>
      } @else {
        <button type="button" class="button" [disabled]="busy()" (click)="addToContacts()">
          {{ 'add_to_contacts' | translate }}
        </button>
      }
    }
  `,
  styleUrl: './carried.css',
})
export class ItemMessageComponent {
  readonly message = input.required<ChatMessage>();
  readonly item = input.required<ChatMessageItem>();
  readonly own = input(false);

  protected readonly items = inject(ChatItems);
  readonly #notices = inject(NoticeService);
  readonly #type = computed(() => this.message().type);
  /**
   * Loads for properties in proposals and their results. For other items params is undefined, so
   * the loader doesn't run.
   */
  readonly #present = resource({
    params: () =>
      ['proposal', 'resultProposal'].includes(this.#type()) && this.item().type === 'property'
        ? this.item().itemId
        : undefined,
    // The itemId from params decides when to load again. The message, item and sender are read
    // untracked, so a change in them alone starts no new load.
    loader: () => untracked(() => this.items.addInfoInProposal(this.message(), this.item(), this.own())),
  });
  /**
   * Shared by the accept, refuse and add buttons, so one running action blocks them all.
   */
  protected readonly busy = signal(false);
  /**
   * A missing status counts as 'pending' here: a proposal without one gets 'proposal_request'.
   */
  protected readonly heading = computed(() => HEADINGS[this.#type()]?.[this.item().status ?? 'pending'] ?? '');
  /**
   * The status must be 'pending' itself, so an item without a status gets no answer buttons.
   */
  protected readonly asks = computed(
    () => !this.own() && ['proposal', 'contactRequest'].includes(this.#type()) && this.item().status === 'pending',
  );
  /**
   * True for a contact that someone else sent from a database other than the reader's. Such a
   * contact must be added before it opens.
   */
  protected readonly isPartners = computed(
    () => this.#type() === 'contact' && !this.own() && this.item().member_database !== this.items.database,
  );
  /**
   * A contact request opens for its recipient at any status, but for its sender only once
   * accepted: own with 'pending' gives false. Everything else opens, except a partner's contact
   * that hasn't been added.
   */
  protected readonly opens = computed(() =>
    this.#type() === 'contactRequest'
      ? !this.own() || this.item().status === 'accepted'
      : !this.isPartners() || !!this.item().added,
  );
  /**
   * Later spreads win: first the item, then the name read from the contact in an open request,
   * then the loaded property details. Unreadable contact data or an empty name keeps the item's
   * own title.
   */
  protected readonly shown = computed((): ChatMessageItem => {
    const asked = this.asks() ? readSharedContact(this.item().object) : undefined;
    return { ...this.item(), ...(asked?.name && { title: asked.name }), ...this.#present.value() };
  });

  /**
   * The buttons appear for proposals and contact requests alone, so whatever isn't a proposal here
   * is a contact request.
   */
  protected answer(status: Answer): Promise<void> {
    return this.#type() === 'proposal'
      ? this.#run(this.items.updateProposal(status, this.message(), this.item()), 'proposal_update_error')
      : this.#run(this.items.answerRequest(status, this.message(), this.item()), 'chat_error_share_contact');
  }

  protected addToContacts(): Promise<void> {
    return this.#run(this.items.addToContacts(this.message(), this.item()), 'chat_error_add_contact');
  }

  /**
   * Takes work that has already started. The rejection is turned into a notice before busy is
   * reset, so a failed action releases the buttons for another try.
   */
  async #run(work: Promise<void>, failure: string): Promise<void> {
    this.busy.set(true);
    await work.catch(() => this.#notices.error(failure));
    this.busy.set(false);
  }
}
