import { computed, Directive, inject, input, linkedSignal, resource, signal, untracked } from '@angular/core';
import { NoticeService } from '#core/notices/notice.service';
import type { CurrentUser } from '#core/user/user-profile';
import type { ChatMessage, ChatMessageItem } from '../chat-message';
import { ChatItems } from './chat-items.service';
import { isProposer } from './message-rules';

/** Base of messages with an attached record. Text and time are projected into them. */
@Directive()
export abstract class CarryingMessage {
  readonly message = input.required<ChatMessage>();

  readonly #notices = inject(NoticeService);
  protected readonly items = inject(ChatItems);
  protected readonly item = linkedSignal(() => this.message().item!);
  protected readonly busy = signal(false);

  /** Runs one change at a time and stores the new item in the message. */
  protected async change(work: () => Promise<ChatMessageItem>, failure: string): Promise<boolean> {
    if (this.busy()) return false;
    this.busy.set(true);
    try {
      const item = await work();
      await this.items.updateMessage(this.message(), item);
      this.item.set(item);
      return true;
    } catch {
      this.#notices.error(failure);
      return false;
    } finally {
      this.busy.set(false);
    }
  }
}

/** Base of proposals and their results. Shows the current data of a property. */
@Directive()
export abstract class AboutProposal extends CarryingMessage {
  readonly user = input<CurrentUser>();

  protected readonly proposer = computed(() => isProposer(this.message(), this.user()?.uid));
  readonly #propertyId = computed(() => (this.item().type === 'property' ? this.item().itemId : undefined));
  readonly #present = resource({
    params: this.#propertyId,
    loader: () => untracked(() => this.items.addInfoInProposal(this.item(), this.proposer())),
  });
  protected readonly card = computed((): ChatMessageItem => ({ ...this.item(), ...this.#present.value() }));

  protected showProposalItem(): void {
    void this.items.showProposalItem(this.item(), this.proposer());
  }
}
