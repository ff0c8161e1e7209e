/*
 * Renders the invitations that wait for an answer and sends the user's accept or cancel. The rows
 * come from a local, writable copy of the input, so an answered one can go at once without the
 * host reading the list again. Both answers share one private method, which marks the row as busy,
 * waits for Memberships and drops the row if that succeeded. The screen type, the row count and
 * the expanded flag together decide whether the list is cut to its first rows.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { pictureAt } from '#core/files/picture-size';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { Memberships } from '../inputs/memberships.service';
import type { NetworkInvitation, NetworkInvitationList } from '../network';

/** The number of rows that desktops show until the user expands the list. */
const FEW = 2;

/**
 * One person can ask to join several networks, so the user's id alone would not tell two rows
 * apart.
 */
const keyOf = ({ network_database, database, user_id }: NetworkInvitation): string =>
  `${network_database} ${database} ${user_id}`;

/** Invitations to other networks, and requests to join the agency's own ones, that wait for an answer. */
@Component({
  selector: 'invitations-received-card',
  imports: [ItemEmptyMessageComponent, ProfileImageComponent, TranslatePipe],
  templateUrl: './invitations-received-card.component.html',
  styleUrl: './side-card.css',
  styles: `
    .who {
      display: flex;
      gap: 12px;
    }
    p {
      margin: 0;
      overflow-wrap: anywhere;
    }
    b {
      font-weight: 600;
    }
    small {
      display: block;
      color: var(--ink-second);
      font-size: 0.9em;
    }
    .answers {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 8px;
    }
    .accept {
      border-color: var(--chip);
      background: var(--chip);
      color: var(--brand);
    }
  `,
  host: { class: 'card', '(window:resize)': 'showAllInvitations.set(false)' },
})
export class InvitationsReceivedCardComponent {
  readonly networkInvitations = input.required<NetworkInvitationList>();

  readonly #memberships = inject(Memberships);
  /**
   * A new input value replaces this copy, including the removals made here since the last one.
   */
  readonly #waiting = linkedSignal(() => this.networkInvitations().invitations);
  protected readonly answering = signal<readonly string[]>([]);
  protected readonly keyOf = keyOf;
  protected readonly pictureAt = pictureAt;

  /** While the user answers them, the list stays expanded. When new ones arrive, it collapses again. */
  protected readonly showAllInvitations = linkedSignal<number, boolean>({
    source: () => this.#waiting().length,
    // The first run has no earlier value and gives false. Expanded at 4 rows, the list stays
    // expanded when an answer leaves 3, since 3 <= 4, and collapses when a new list brings 5.
    computation: (count, before) => !!before?.value && count <= before.source,
  });
  protected readonly folds = computed(() => screenType() === ScreenType.desktop && this.#waiting().length > FEW);
  protected readonly invitationsReceived = computed(() =>
    this.folds() && !this.showAllInvitations() ? this.#waiting().slice(0, FEW) : this.#waiting(),
  );

  acceptInvitationRequest(invitation: NetworkInvitation): Promise<void> {
    return this.#answer('accept', invitation);
  }

  cancelInvitationRequest(invitation: NetworkInvitation): Promise<void> {
    return this.#answer('cancel', invitation);
  }

  async #answer(kind: 'accept' | 'cancel', invitation: NetworkInvitation): Promise<void> {
    const key = keyOf(invitation);
    // A second tap on a row whose answer is under way ends here, while other rows can still be
    // answered.
    if (this.answering().includes(key)) return;
    this.answering.update((keys) => [...keys, key]);
    if (await this.#memberships.answer(kind, invitation))
      this.#waiting.update((all) => all.filter((other) => keyOf(other) !== key));
    // The key is released after a refused answer too, so the row that stayed can be tried again.
    this.answering.update((keys) => keys.filter((other) => other !== key));
  }
}
