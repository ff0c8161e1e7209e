/*
 * Switches between a plain list of the owners with their percentages and a form that edits them.
 * Both read the new owners from the lease draft, and the form writes each edit straight back to
 * it, so no separate step saves them here. A link that undoes the edits shows only while the draft
 * says that the owners have changed. If the lease also has an invoice and hasn't ended, a warning
 * comes with it.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FoundContactComponent } from '#contacts/inputs/found-contact.component';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { PropertyFormOwnersComponent } from '#properties/inputs/property-form-owners.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { ownerAsParty } from '../../inputs/parties/parties';
import { LeaseDraft } from '../lease-draft.service';

/** Shows the owners of the property and lets the user change them. */
@Component({
  selector: 'lease-owners',
  imports: [FormSectionComponent, FoundContactComponent, PropertyFormOwnersComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let lease = draft.lease();
    @if (editOwners()) {
      <div class="edit-owners">
        @defer (on immediate) {
          <property-form-owners
            [owners]="draft.newOwners()"
            [building]="lease.property?.building"
            [disabled]="lease.status === 'ended'"
            (ownersChange)="draft.setOwners($event ?? [])"
          />
        }
        @if (lease.has_invoice && lease.status !== 'ended' && draft.ownersChanged()) {
          <p class="warning" role="status">
            <i class="icon" aria-hidden="true">report</i>{{ 'lease_will_clone' | translate }}
          </p>
        }
      </div>
      @if (draft.ownersChanged()) {
        <button type="button" class="text-link" (click)="restore()">{{ 'lease_owners_restore' | translate }}</button>
      }
    } @else {
      <form-section heading="owners" action="lease_owners_change" actionIcon="edit" (act)="editOwners.set(true)">
        @for (owner of owners(); track $index) {
          <div class="line">
            <found-contact [contact]="owner.party" />
            {{ owner.percentage | valueFormat: 'number' }}%
          </div>
        }
      </form-section>
    }
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    form-section,
    .edit-owners {
      grid-template-columns: minmax(0, 1fr);
    }
    .edit-owners {
      display: grid;
      gap: 12px;
    }
  `,
})
export class LeaseOwnersComponent {
  protected readonly draft = inject(LeaseDraft);
  protected readonly editOwners = signal(false);
  /**
   * Computed from the draft, so the list is already up to date when the form closes. The objects
   * are new after each change, which is why the template tracks the rows by index.
   */
  protected readonly owners = computed(() =>
    this.draft.newOwners().map((owner) => ({ party: ownerAsParty(owner), percentage: owner.percentage })),
  );

  /**
   * Puts back the owners of the property, or an empty list if the lease has no property, and
   * returns to the plain list.
   */
  protected restore(): void {
    this.draft.setOwners(this.draft.lease().property?.owners ?? []);
    this.editOwners.set(false);
  }
}
