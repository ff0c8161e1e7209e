/*
 * Lists the users who share a contact and lets a user with the right permission end a share. The
 * list and the collapsed state are models, so a parent that binds them both ways receives the
 * changes made here. Ending a share goes from the state button through a popover to an update of
 * the contact, and only after its success does the share leave the list and `ContactChanges` hear
 * of it. A click on a user opens the profile by nickname or, without one, by e-mail address.
 */
import { Component, computed, DestroyRef, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { Contact, ContactManagerShare } from '#contacts/contact';
import { ContactsService } from '#contacts/contacts.service';
import { ContactChanges } from '#contacts/list/contact-changes.service';
import { toRow } from '#contacts/list/contact-key';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService, WRITE } from '#core/permissions/permission-store.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { UserActions } from '#users/user-actions.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';

/**
 * `showOptions` takes a truthy popover result as the wish to delete and doesn't look at
 * `reference`. A second entry here would therefore delete the share too, unless `showOptions`
 * first tells the entries apart.
 */
const selectPopoverItems = [{ name: 'contact_share_delete', reference: 'delete', remove: true }];

/** The users with whom a contact is shared. Each share can be ended. */
@Component({
  selector: 'contact-manager',
  imports: [DetailsCardComponent, ProfileImageComponent, TranslateKnownPipe, TranslatePipe, ViewMoreComponent],
  template: `
    <details-card [heading]="'property_shared_realtors' | translate">
      <view-more #more staysOpen [items]="managers()" [(isCollapsed)]="isCollapsed">
        @for (manager of more.shown(); track manager.id) {
          @let name = manager.user.fullname | translateKnown;
          <div class="share">
            <button type="button" class="row" (click)="openUserProfile(manager)">
              <profile-image [profileImageUrl]="manager.user.profile_image_url || 'assets/images/default_avatar.svg'" />
              <span class="lines">
                <span class="main">{{ name }}</span>
                <span class="more">
                  {{ 'show_realtor_page' | translate }}<i class="icon" aria-hidden="true">chevron_right</i>
                </span>
              </span>
            </button>
            <button
              type="button"
              class="state"
              aria-haspopup="listbox"
              [disabled]="!mayChange()"
              (click)="showOptions($event, manager)"
            >
              {{ 'contact_share_accepted' | translate }}
              @if (mayChange()) {
                <i class="icon" aria-hidden="true">arrow_drop_down</i>
              }
            </button>
          </div>
        }
      </view-more>
    </details-card>
  `,
  styleUrl: './rows.css',
  styles: `
    .share,
    .state {
      display: flex;
      align-items: center;
    }
    .state {
      flex: none;
      min-block-size: var(--button);
      margin-inline-end: 12px;
      padding-inline: 8px;
      border-radius: var(--corner);
      color: var(--good);
      font-size: 0.93em;
      font-weight: 550;
    }
    .state:enabled:hover {
      background: var(--good-ground);
    }
  `,
})
export class ContactManagerComponent {
  /**
   * Updates put a new array into the model instead of changing the old one, because a signal
   * notifies its readers only when it gets a different value.
   */
  readonly managers = model.required<ContactManagerShare[]>();
  readonly contact = input.required<Contact>();
  readonly readonly = input(false);
  readonly isCollapsed = model(true);

  readonly #contacts = inject(ContactsService);
  readonly #changes = inject(ContactChanges);
  readonly #people = inject(UserActions);
  readonly #permissions = inject(PermissionStoreService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #life = inject(DestroyRef);

  /**
   * Only an explicit `false` from the permission store takes the right away; an undefined answer
   * leaves the button enabled. A contact of type "lead" is checked under "lead", one of another
   * type under "contact". `readonly` overrules both.
   */
  protected readonly mayChange = computed(() => {
    const permission_at = this.contact().type === 'lead' ? 'lead' : 'contact';
    const writes = this.#permissions.hasOneDefined({
      permission_at,
      permissions_needed: WRITE,
    });
    return !this.readonly() && writes !== false;
  });

  /**
   * Without a nickname there is no address for the profile page, so `UserActions` gets the e-mail
   * address and a callback for the nickname.
   */
  protected openUserProfile({ id, user }: ContactManagerShare): void {
    if (user.nickname) return void this.#navigation.push('user-profile', { nickname: user.nickname });
    // Writes the nickname into the share with the same id, in the list as it is when the callback
    // runs. The next click on that row then takes the direct way above. If the share has left the
    // list meanwhile, nothing changes.
    const keep = (nickname: string): void =>
      this.managers.update((all) => all.map((one) => (one.id === id ? { ...one, user: { ...user, nickname } } : one)));
    void this.#people.openUserPage(user.email, keep);
  }

  /**
   * Closing the popover without a choice gives a falsy result, and the share stays.
   */
  protected async showOptions(event: Event, manager: ContactManagerShare): Promise<void> {
    const options = { event, style: 'popover-default popover-manager-options' };
    if (await this.#navigation.openPopover(PopoverItemsComponent, { items: selectPopoverItems }, options))
      await this.#deleteContactShare(manager);
  }

  async #deleteContactShare(manager: ContactManagerShare): Promise<void> {
    // Keeps the contact for which the deletion was chosen. The input may hold another one by the
    // time the request ends, and the steps after it compare the two.
    const contact = this.contact();
    // The request names just the share to end, marked with its action, and not the ones that stay.
    const managers_shared = [{ ...manager, action: 'DELETE' as const }];
    try {
      // `managers_shared` comes last in the object, so it replaces a field of that name among the
      // required ones.
      const sent = { ...this.#contacts.getOnlyPersonRequiredFields(contact), managers_shared };
      await firstValueFrom(this.#contacts.updateContact(sent, contact.type));
    } catch (key) {
      // A string that was thrown serves as the key of the message; anything else gives the general
      // one. Returning here keeps the share in the list and skips the success notice.
      return this.#notices.error(typeof key === 'string' ? key : 'contact_update_error');
    }
    // The list may belong to another contact by now, or the component may be gone; then it is left
    // alone. The notice and the change event below still follow, because the server has accepted
    // the change either way.
    if (!this.#life.destroyed && this.contact().db_id === contact.db_id)
      this.managers.update((managers) => managers.filter(({ id }) => id !== manager.id));
    this.#notices.show('contact_updated');
    // Makes the contact's details read it again.
    this.#changes.saved(toRow(contact));
  }
}
