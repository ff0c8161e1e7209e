/*
 * Chooses the first members of a network in two separate lists of the draft: colleagues, who are
 * ticked, and users found by e-mail address, who are invited. What is ticked or invited is derived
 * from the draft, so there is no second copy to keep in step. The typed text drives the search: a
 * valid address starts a delayed lookup, and adding the user found clears the text, which also
 * ends the problem reported to the wizard.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { switchMap, tap, timer } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { Reading } from '#core/requests/reading';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { isValidEmail } from '#core/utils/app-utils';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { NetworkMember, NetworkMemberRow } from '../network';
import { NetworkService } from '../network.service';
import type { NetworkDraft } from './network-draft';

/** Wait this long after typing before looking up an e-mail address. */
const PAUSE = 300;
/**
 * In milliseconds, for notices that should stay longer to be read.
 */
const LONG = { duration: 7000 };

/** The first members of a new network: invited users of other agencies, and colleagues. */
@Component({
  selector: 'network-wizard-step3',
  imports: [
    FormSectionComponent,
    InputCheckboxComponent,
    InputFieldComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    ProfileImageComponent,
    ReadingNoteComponent,
    TranslatePipe,
  ],
  templateUrl: './network-wizard-step3.component.html',
  styleUrls: ['../../settings/inputs/field-grid.css', './steps.css'],
  styles: `
    .person {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
      min-block-size: var(--button);
      text-align: start;
    }
    label.person {
      cursor: pointer;
    }
    button.person {
      padding: 8px 12px;
      border-radius: var(--corner);
      background: var(--field);
    }
    button.person:hover {
      background: var(--chip);
    }
    input {
      inline-size: 18px;
      block-size: 18px;
      margin: 0;
      accent-color: var(--brand);
    }
    long-list {
      margin: 0 -16px -8px;
      border-block-start: 1px solid var(--line);
    }
  `,
})
export class NetworkWizardStep3Component {
  readonly network = input.required<FieldTree<NetworkDraft>>();
  readonly viewIndex = input.required<number>();

  readonly #notices = inject(NoticeService);
  readonly #networks = inject(NetworkService);
  readonly #usersService = inject(UsersService);
  /**
   * Read once, when the step is created. A user must be signed in by then, or reading the profile
   * throws.
   */
  readonly #database = getCurrentDatabase(inject(CurrentUserService).user()!.profile);

  /**
   * The tap only tells the user about a failure. The error still reaches the reading.
   */
  protected readonly users = new Reading(() =>
    this.#usersService.getAllUsers().pipe(tap({ error: () => this.#notices.error('error_on_get_users', LONG) })),
  );
  readonly #members = computed(() => this.network().members().value());
  /**
   * A set, so that each row can ask whether it is ticked without searching the whole list.
   */
  readonly #ticked = computed(() => new Set(this.#members().map(({ user_id }) => user_id)));
  /** The services take an empty list as the whole agency. */
  protected readonly allUsers = computed(() => !this.#members().length);
  /**
   * Kept apart from the colleagues in members, so inviting someone doesn't change allUsers.
   */
  protected readonly invited = computed(() => this.network().other_members().value());

  protected readonly searchText = signal('');
  /**
   * Undefined until the text is a complete address, so half-typed text is never passed on as an
   * address to look up.
   */
  readonly #address = computed(() => (isValidEmail(this.searchText()) ? this.searchText() : undefined));
  /**
   * The request is made only after the timer fires. If the subscription ends within those 300 ms,
   * nothing is sent.
   */
  protected readonly lookup = new Reading(
    (address: string) => timer(PAUSE).pipe(switchMap(() => this.#networks.getUserGlobal(address))),
    this.#address,
  );
  /**
   * Only the first user of the reply is offered. It is undefined before a reply and when nobody
   * was found.
   */
  protected readonly searchResultUser = computed(() => this.lookup.value()?.[0]);
  /**
   * Only an empty reply means that the user is unknown. Without a reply the value is undefined,
   * not 0 entries, so the hint stays.
   */
  protected readonly searchNote = computed(() =>
    this.lookup.value()?.length === 0 ? 'network_user_unknown' : 'network_partner_email_hint',
  );
  /** An address that was typed but not added would be lost when saving. */
  readonly problem = computed(() => (this.searchText() ? 'network_invitation_unfinished' : ''));

  /**
   * Invites the user that the search has found.
   */
  otherUsersChanged(user: NetworkMemberRow | undefined): void {
    if (!user) return;
    // The draft names some fields differently than the search result: db_id becomes user_id and
    // fullname becomes name.
    const { database, db_id: user_id, function: work, profile_image_url, fullname: name } = user;
    this.#setInvited(user_id, { database, user_id, function: work, profile_image_url, name });
    this.#notices.show('network_member_add', LONG);
    // Clearing the text also empties the address and the problem, so the wizard no longer sees an
    // unfinished invitation.
    this.searchText.set('');
  }

  /**
   * Removes the colleague first in both cases, so ticking twice can't add a second entry. With
   * members a and b, ticking a gives b, a, and unticking a gives b. Unticking the last one leaves
   * an empty list, which turns allUsers on.
   */
  userChanged(ticked: boolean, user_id: string): void {
    const others = this.#members().filter((member) => member.user_id !== user_id);
    this.network()
      .members()
      .value.set(ticked ? [...others, { database: this.#database, user_id }] : others);
  }

  /**
   * Choosing the whole agency is stored as no single member, so the earlier ticks are dropped.
   * Invited users stay.
   */
  allUsersChange(): void {
    this.network().members().value.set([]);
  }

  protected isTicked(uid: string): boolean {
    return this.#ticked().has(uid);
  }

  protected uninvite({ user_id }: NetworkMember): void {
    this.#setInvited(user_id);
  }

  /**
   * Trims before storing, so that spaces around an address don't make it invalid and spaces alone
   * don't count as an unfinished invitation. Values other than text clear the search.
   */
  protected typed(text: unknown): void {
    this.searchText.set(typeof text === 'string' ? text.trim() : '');
  }

  /**
   * Replaces the invitation of one user. With an entry it adds or renews it at the end of the
   * list, and without one it only removes it, which is how uninvite uses it.
   */
  #setInvited(uid: string, ...entries: NetworkMember[]): void {
    const others = this.invited().filter(({ user_id }) => user_id !== uid);
    this.network()
      .other_members()
      .value.set([...others, ...entries]);
  }
}
