/*
 * Edits the list of participants that the parent component binds as a model. Adding runs through
 * two dialogs, first the contact search and then the choice of a role, and leaving either without
 * a result changes nothing. Removed entries that the server already knows stay in the list with a
 * mark, so the template shows a filtered view while the parent still receives them. Each change
 * replaces the array, which is what makes the signals update.
 */
import { Component, computed, inject, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import { SearchContactOptionEnum, SearchOptionEnum } from '#contacts/contact-enums';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { DealParticipant } from '../deal';
import { isPresent, withoutEntry } from './entries';

/**
 * Translation keys, in the order in which the dialog receives them.
 */
const ROLES = ['organization', 'contact', 'lead', 'spouse', 'father', 'mother', 'sibling', 'attorney', 'other'];

/** Other contacts who take part in the deal, such as a spouse, a parent or an attorney. */
@Component({
  selector: 'deal-participants-form',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    <div class="entry">
      <span class="label">{{ 'participants' | translate }}</span>
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('participants' | translate) + ': ' + ('add' | translate)"
        (click)="addParticipants()"
      >
        <i class="icon" aria-hidden="true">add_circle_outline</i>
      </button>
    </div>
    @for (entry of entries(); track entry.participant_id) {
      <div class="entry">
        <span class="who">
          <profile-image [profileImageUrl]="entry.photo" [letterProfileImage]="entry.name" />{{ entry.name }}
        </span>
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="('remove' | translate) + ' ' + entry.name"
          (click)="removeParticipant(entry)"
        >
          <i class="icon" aria-hidden="true">close</i>
        </button>
      </div>
    }
  `,
  styleUrl: '../inputs/field-rows.css',
  styles: `
    :host {
      display: block;
    }
    .label {
      color: var(--ink-quiet);
    }
    .who {
      display: flex;
      align-items: center;
      gap: 12px;
      font-weight: 550;
    }
  `,
})
export class DealParticipantsComponent {
  readonly participantsList = model.required<DealParticipant[]>();

  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  /**
   * Hides entries marked for deletion. The filter keeps the same objects, which removal relies on.
   */
  protected readonly entries = computed(() => this.participantsList().filter(isPresent));

  async addParticipants(): Promise<void> {
    const found = await this.#navigation.openModal(
      'SearchModalComponent',
      {
        searchOption: SearchOptionEnum.Contact,
        searchContactOption: SearchContactOptionEnum.All,
        title: 'contact',
        multipleSelection: false,
        getUsers: false,
      },
      MEDIUM,
    );
    // Accepts a single contact, an array or nothing: a contact becomes a list of one, an array is
    // flattened into its items, and no result becomes an empty list, which leaves the contact
    // undefined.
    const [contact] = [found ?? []].flat();
    if (!contact) return;
    // The id becomes text because the check below compares text: 15 and "15" count as the same
    // contact. A duplicate would also break the template, which tracks rows by this id.
    const [participant_id, name] = [String(contact.db_id), contactName(contact)];
    // Includes those who were removed in this form.
    if (this.participantsList().some((other) => String(other.participant_id) === participant_id)) return;
    // Stores the role as text in the user's language.
    const roles = ROLES.map((key) => ({ name: key, value: this.#texts.getTranslation(key) }));
    const type = await this.#dialogs.choose({ title: 'participant_role', params: { name }, yes: 'add' }, roles);
    if (!type) return;
    const about = { participant_type: contact.type, photo: contact.profile_image_url ?? '', code: contact.code ?? '' };
    // The POST action marks the entry as new, so removing it before saving drops it from the list
    // instead of marking it for deletion.
    this.participantsList.update((all) => [...all, { participant_id, name, type, ...about, action: 'POST' }]);
  }

  protected removeParticipant(entry: DealParticipant): void {
    // The entry is found by identity, so it has to be the object from the list; a copy would match
    // nothing.
    this.participantsList.update((all) => withoutEntry(all, entry));
  }
}
