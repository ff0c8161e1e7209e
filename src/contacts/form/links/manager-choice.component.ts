/*
 * Connects the manager in the contact form with a search field for users. `link` turns the stored
 * manager into the shape that the field displays, and `choose` turns a found user back into a
 * manager. The form holds the only state, so a choice or removal returns to the field through
 * `link`.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ContactLink } from '../../contact';
import { ContactLinkTypeEnum } from '../../contact-enums';
import type { FoundContact } from '../../inputs/found-contact.component';
import { LinksComponent } from '../../inputs/links.component';
import type { ContactForm } from '../contact-rules';
import { FormSectionComponent } from '#widgets/forms/form-section.component';

/** Chooses the user who manages the contact. */
@Component({
  selector: 'manager-choice',
  imports: [FormSectionComponent, LinksComponent, TranslatePipe],
  template: `
    <form-section heading="management">
      <links
        [required]="false"
        [label]="'manager' | translate"
        [searchType]="searchType"
        [contactLink]="link()"
        (linkSelected)="choose($event)"
        (linkRemoved)="contact().manager().value.set(null)"
      />
    </form-section>
  `,
})
export class ManagerChoiceComponent {
  readonly contact = input.required<ContactForm>();
  protected readonly searchType = ContactLinkTypeEnum.Manager;
  protected readonly link = computed((): ContactLink | undefined => {
    const manager = this.contact().manager().value();
    if (!manager) return undefined;
    // A manager may come without user details. The name then falls back to the id, as it does for
    // an empty `fullname`: `{ id: 'u1' }` is shown as "u1".
    const { fullname = '', profile_image_url = null } = manager.user ?? {};
    return { db_id: manager.id, name: fullname || manager.id, profile_image_url };
  });

  protected choose({ db_id, fullname = '', profile_image_url }: FoundContact): void {
    // Without a picture the key is left out rather than stored empty.
    const user = { uid: db_id, fullname, ...(profile_image_url && { profile_image_url }) };
    // A contact has either a manager or a rotation.
    this.contact()().value.update((record) => ({
      ...record,
      manager: { id: db_id, user, action: 'POST' },
      deal_rotation_id: null,
    }));
  }
}
