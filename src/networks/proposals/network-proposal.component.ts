import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { newChatMessage } from '#chat/chat-message';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { LinkTargetType } from '#core/utils/enumerations';
import type { Deal } from '#deals/deal';
import type { Property } from '#properties/property';
import { UserActions } from '#users/user-actions.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { ItemNetworkInfo } from '../network-proposal';
import { dealInChat, propertyInChat } from './proposed-item';

/** The partner who shared a property, a deal or a contact, and the state of the partnership on it. */
@Component({
  selector: 'network-proposal',
  imports: [ProfileImageComponent, TranslatePipe],
  templateUrl: './network-proposal.component.html',
  styleUrl: './network-proposal.component.css',
})
export class NetworkProposalComponent {
  readonly proposalType = input.required<number>();
  readonly networkInfo = input.required<ItemNetworkInfo>();
  readonly proposal = input<{ status: string } | null>();
  readonly itemDbId = input<string>();
  readonly itemCode = input<string>();
  readonly property = input<Property>();
  readonly deal = input<Deal>();
  /** Emits when the user returns from the chat, where the proposal may have been made or answered. */
  readonly proposed = output();

  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  protected readonly contact = inject(UserActions);

  protected readonly isContact = computed(() => this.proposalType() === LinkTargetType.Contact);
  protected readonly revoked = computed(() => this.networkInfo().status === 'revoked');
  protected readonly banner = computed(() => {
    if (this.isContact()) return this.revoked() ? 'proposal_revoked_contact' : 'proposal_accepted_contact';
    if (this.proposal()?.status !== 'accepted') return '';
    return this.proposalType() === LinkTargetType.Deal ? 'proposal_accepted_deal' : 'proposal_accepted_property';
  });
  /** The partner's responsible user. Some services name them only in the item. */
  readonly #partner = computed(
    () => this.networkInfo().user_id || this.deal()?.user?.db_id || this.property()?.listing_brokers[0]?.db_id,
  );

  /** Services may leave out the partner's agency. Then the user finds it among the networks. */
  protected partnerViewPage(): void {
    const database = this.networkInfo().member_database || this.property()?.member_database;
    if (database) void this.#navigation.openModal('RealEstatePage', { database }, MEDIUM);
    else void this.#navigation.push('networks');
  }

  /** Opens the chat with a proposal. It is made when the user sends the message. */
  protected async proposePartnership(): Promise<void> {
    const [{ database }, property, deal] = [this.networkInfo(), this.property(), this.deal()];
    const shown = property ? propertyInChat(property) : dealInChat(deal!);
    const message = newChatMessage({
      type: 'proposal',
      content: this.#texts.getTranslation(property ? 'partnership_greeting_property' : 'partnership_greeting_deal'),
      item: {
        ...shown,
        itemId: this.itemDbId() ?? '',
        itemCode: this.itemCode() ?? deal?.code ?? '',
        network_group_database: database ?? property?.database ?? '',
        status: 'pending',
      },
    });
    await this.contact.openNewChat(this.#partner() ?? '', message);
    if (!this.#life.destroyed) this.proposed.emit();
  }

  protected openChat(): void {
    void this.contact.openNewChat(this.#partner() ?? '');
  }
}
