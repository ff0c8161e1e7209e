/*
 * Shows a shared contact as a button and, if it comes from another agency, offers the reader to
 * copy it. The view depends on two questions: whether the contact's agency is the current one, and
 * whether the user sent the message. `code` decides if the button works, as it is undefined until
 * there is a contact that can be opened.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CurrentUser } from '#core/user/user-profile';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { CarryingMessage } from './carrying-message';

/** A shared contact. A partner's contact can be opened after the reader has added it to their own agency. */
@Component({
  selector: 'contact-message',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    <button
      type="button"
      class="open contact"
      [class.same]="isSameDatabase()"
      [disabled]="!code()"
      (click)="items.openContact(item().type, code()!)"
    >
      <profile-image [profileImageUrl]="item().profile_image_url" [letterProfileImage]="item().title" />
      {{ item().title }}
    </button>
    <ng-content />
    @if (!isSameDatabase() && item().added) {
      <small class="added"><i class="icon" aria-hidden="true">check</i>{{ 'contact_added' | translate }}</small>
    } @else if (!isSameDatabase() && !own()) {
      <button type="button" class="button" [disabled]="busy()" (click)="addToContacts()">
        {{ 'add_to_contacts' | translate }}
      </button>
    }
  `,
  styleUrl: './carried.css',
})
export class ContactMessageComponent extends CarryingMessage {
  readonly user = input<CurrentUser>();

  protected readonly own = computed(() => this.message().userFrom === this.user()?.uid);
  protected readonly isSameDatabase = computed(() => this.item().member_database === this.items.database);
  /** The contact's code in the reader's agency. */
  protected readonly code = computed(() => {
    if (this.isSameDatabase()) return this.item().itemCode;
    // `itemCode` belongs to the other agency, so the reader needs the code of the copy, which is
    // missing until the contact is added.
    return this.own() ? undefined : this.item().addedCode;
  });

  protected addToContacts(): void {
    // The new item carries `added` and `addedCode`, so storing it replaces the add button with the
    // note and enables the contact button.
    void this.change(async () => (await this.items.contacts()).addToContacts(this.item()), 'chat_error_add_contact');
  }
}
