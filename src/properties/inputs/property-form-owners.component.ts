/*
 * Shows one row for each owner that isn't marked as deleted, and writes each edit back through the
 * `owners` model as a new array. Rows carry their index in the full list, and the handlers expect
 * that index, not the position on the screen. Choosing a contact fills a row, unless the contact
 * has no valid id or already has a row; then the row is emptied or removed and a notice is shown.
 * Invoices block adding and removing rows, but not changes to shares.
 */
import { booleanAttribute, Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import { ContactLinkTypeEnum } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { LinksComponent } from '#contacts/inputs/links.component';
import { NoticeService } from '#core/notices/notice.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { nextOwnerPercentage, presentOwners } from '../owner-shares';
import { isValidDbId, type OwnerShare } from '../property';

/**
 * The contact part of an empty row. Spreading it into a new object gives each row its own copy,
 * and callers add the percentage.
 */
const NOBODY = { id: null, type: '', code: '', name: '', rate: '0' };

/**
 * Edits the owners of a property and their shares: `<property-form-owners [(owners)]="owners" />`. The host checks the
 * list before it saves.
 */
@Component({
  selector: 'property-form-owners',
  imports: [FormSectionComponent, InputFieldComponent, LinksComponent, TranslatePipe],
  template: `
    @if (owners()) {
      <form-section
        action="add"
        [heading]="building() ? 'incorporators' : 'owners'"
        [actionDisabled]="hasInvoiceLinked() || disabled()"
        [inert]="disabled()"
        (act)="addOwner()"
      >
        @for (row of rows(); track row.index) {
          <div class="contact-row">
            <links
              notFoundOptionCaption="quick_contact_create"
              [label]="(building() ? 'incorporator' : 'property_owner') | translate"
              [searchType]="linkType"
              [contactLink]="row.link"
              [removeLink]="!disabled()"
              (linkSelected)="ownerSelected($event, row.index)"
              (linkRemoved)="onOwnerLinkRemoved(row.index)"
            />
            <input-field
              mask="percentage"
              placeholderFixed="%"
              [label]="'owner_share' | translate"
              [disabled]="disabled()"
              [value]="row.owner.percentage"
              (valueChange)="change(row.index, { percentage: $event ?? '' })"
            />
            <button
              type="button"
              class="icon-button"
              [attr.aria-label]="'owner_remove' | translate"
              [disabled]="hasInvoiceLinked() || disabled()"
              (click)="ownerDelete(row.index)"
            >
              <i class="icon" aria-hidden="true">remove_circle_outline</i>
            </button>
          </div>
        }
      </form-section>
    }
  `,
  styleUrl: './contact-rows.css',
})
export class PropertyFormOwnersComponent {
  /**
   * While this is undefined the section isn't rendered at all; an empty array shows the section
   * without rows.
   */
  readonly owners = model<OwnerShare[] | undefined>([]);
  /** Whether the owners are those of a building, which are called developers. */
  readonly building = input(false, { transform: booleanAttribute });
  /** Whether invoices depend on the owners, so that none can be added or removed. */
  readonly hasInvoiceLinked = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });

  readonly #notices = inject(NoticeService);
  protected readonly linkType = ContactLinkTypeEnum.Contact;
  /**
   * The index is taken before the filter. With a deleted owner at 0 and another at 1, the single
   * visible row has index 1, so edits reach the right entry. Filtering first would give it 0 and
   * change the deleted one.
   */
  protected readonly rows = computed(() =>
    (this.owners() ?? [])
      .map((owner, index) => ({ owner, index, link: { name: owner.name, profile_image_url: owner.profile_image_url } }))
      .filter(({ owner }) => owner.action !== 'DELETE'),
  );

  addOwner(): void {
    // The button is disabled too, but the method is public and keeps the rule for other callers.
    if (this.hasInvoiceLinked()) return;
    // The default covers an undefined list. The share of the new row is worked out from the owners
    // that `presentOwners` returns, not from the whole array.
    this.owners.update((owners = []) => [
      ...owners,
      { ...NOBODY, percentage: nextOwnerPercentage(presentOwners(owners)) },
    ]);
  }

  /** New contacts have a `db_key`. */
  ownerSelected(contact: FoundContact & { db_key?: string }, index: number): void {
    // A contact without a code gets an empty one, which `#isTwin` can't match, because it skips
    // owners whose code is empty.
    const { db_id: id, db_key, code = '', type, profile_image_url = null } = contact;
    // Comes before the search for twins, so a contact without a valid id gets one notice and not
    // two.
    if (!isValidDbId(id)) {
      // The server would refuse an owner that hasn't been uploaded yet.
      this.#notices.error('contact_not_uploaded_yet');
      // Empties the row but keeps it, so that the user can choose someone else in the same place.
      this.onOwnerLinkRemoved(index);
    } else if (!this.#isTwin(code, index)) {
      const key = db_key ? { db_key } : {};
      // Merges into the row, so the percentage that was already entered stays.
      this.change(index, { id, ...key, code, type, name: contactName(contact), profile_image_url, rate: '0' });
    }
  }

  /**
   * Replaces the whole entry instead of merging, so that no picture or key of the former contact
   * remains. Just the percentage is carried over.
   */
  onOwnerLinkRemoved(index: number): void {
    this.owners.update((owners) => owners?.with(index, { ...NOBODY, percentage: owners[index]!.percentage }));
  }

  ownerDelete(index: number): void {
    // Takes the entry out of the array; it doesn't mark it with "DELETE". The indexes after it
    // move down by one.
    if (!this.hasInvoiceLinked()) this.owners.update((owners) => owners?.toSpliced(index, 1));
  }

  /** Whether the contact already has a row. If so, it removes this one. */
  #isTwin(code: string | number, index: number): boolean {
    // Codes are compared as text, so 12 and "12" are the same contact. Deleted owners aren't in
    // `rows`, so their contacts can be chosen again.
    if (!this.rows().some(({ owner }) => owner.code && String(owner.code) === String(code))) return false;
    this.#notices.error('same_owner');
    // Clear the row first: `ownerDelete` may have to keep it.
    this.onOwnerLinkRemoved(index);
    // Does nothing while invoices are linked; the emptied row then stays in the list.
    this.ownerDelete(index);
    return true;
  }

  /**
   * `index` must exist in the list, since `with` throws a RangeError outside it. The new array and
   * object are what make the signal notify its readers.
   */
  protected change(index: number, changes: Partial<OwnerShare>): void {
    this.owners.update((owners) => owners?.with(index, { ...owners[index]!, ...changes }));
  }
}
