/*
 * Edits the partner's key and the organization that stands for the firm in leases. Picking opens
 * the contact search by its screen name and writes the chosen contact into organization_default;
 * removing sets that field to null. The field shows the stored name, or the translated company
 * name if an organization is set without one.
 */
import { Component, inject, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { SearchContactOptionEnum } from '#contacts/contact-enums';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { CredPago } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/** The rent-guarantee company, and the contact that represents it in leases. */
@Component({
  selector: 'integration-credpago',
  imports: [SECTION_PARTS],
  template: `
    @let firm = credPago().organization_default;
    <form-section heading="integration_access"><partner-key [key]="credPago().api_key" /></form-section>
    <form-section heading="leases">
      <picked-field
        removable
        [label]="'credpago_organization' | translate"
        [helperText]="'credpago_organization_hint' | translate"
        [text]="firm().value() ? (firm().value()?.name ?? ('credpago' | translate)) : ''"
        [holds]="firm"
        (pick)="selectOrganization()"
        (remove)="firm().value.set(null)"
      />
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationCredpagoComponent {
  readonly credPago = input.required<FieldTree<CredPago>>();
  readonly #navigation = inject(Navigation);

  protected async selectOrganization(): Promise<void> {
    const found = await this.#navigation.openModal(
      'SearchModalComponent',
      { searchContactOption: SearchContactOptionEnum.Organization, title: 'credpago_organization' },
      MEDIUM,
    );
    // Brings the possible results to one form: nothing gives an empty list, a single contact a
    // list of one, and of several contacts the first is taken.
    const [firm] = [found ?? []].flat();
    // Only these three values go into the form, with type stored as contact_type. If the search
    // returned nothing, the earlier choice stays.
    if (firm)
      this.credPago().organization_default().value.set({ db_id: firm.db_id, contact_type: firm.type, name: firm.name });
  }
}
