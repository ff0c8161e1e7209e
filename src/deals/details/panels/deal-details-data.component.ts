/*
 * Brings together the panels of a deal and works out what some of them need. The deal and the
 * proposed partnerships come in as inputs, while the kind of pipeline and whether this is a
 * revision come from the opened deal. The computed values combine the two, so they follow when
 * either changes. A revision has neither the property panels nor the agency's own fields.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { LinkTargetType } from '#core/utils/enumerations';
import type { ProposalLists } from '#networks/network-proposal';
import { UserActions } from '#users/user-actions.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { DealDataComponent } from '../../data/deal-data.component';
import type { DealDetails } from '../../deal';
import { DealReservesComponent } from '../../reserves/deal-reserves.component';
import { OpenedDeal } from '../opened-deal.service';
import { DealContactComponent } from './deal-contact.component';
import { DealOtherInformationComponent } from './deal-other-information.component';
import { DealParticipantsInfoComponent } from './deal-participants-info.component';
import { DealPropertyPresentedComponent } from './deal-property-presented.component';
import { DealPropertyProfileComponent } from './deal-property-profile.component';
import { DealVisitsComponent } from './deal-visits.component';

/** The agency's own fields with a value, in the agency's order. */
function otherInformation(fields: FieldGroups | null): CustomField[] {
  // `flat` and `filter` make new arrays, so `sort` doesn't reorder the deal's own data. Empty
  // lists, empty texts and 0 count as no value and drop out. Positions are compared as numbers,
  // which puts `9` before `10` even if they are texts; a field without a position counts as 0, and
  // equal positions keep their order.
  return (fields?.['other_information'] ?? [])
    .flat()
    .filter(({ value }) => (Array.isArray(value) ? value.length : value))
    .sort((one, other) => Number(one.position ?? 0) - Number(other.position ?? 0));
}

/** The panels of a deal. Each kind of deal has its own. */
@Component({
  selector: 'deal-details-data',
  imports: [
    DealContactComponent,
    DealOtherInformationComponent,
    DealDataComponent,
    DealParticipantsInfoComponent,
    DealPropertyPresentedComponent,
    DealPropertyProfileComponent,
    DealReservesComponent,
    DealVisitsComponent,
    DetailsCardComponent,
    LabelledValueComponent,
    LocalizedDatePipe,
    ProfileImageComponent,
    RegisteredBlockComponent,
    TranslatePipe,
    ValueListComponent,
  ],
  templateUrl: './deal-details-data.component.html',
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 16px;
    }
    .footer {
      grid-template-columns: repeat(auto-fit, minmax(150px, 1fr));
      padding-block-start: 16px;
    }
    .user {
      --size: 22px;
      display: flex;
      align-items: center;
      gap: 6px;
      text-align: start;
    }
    @media (max-width: 719px) {
      :host {
        gap: 0;
      }
      .footer {
        grid-template-columns: minmax(0, 1fr);
        padding-block-start: 0;
      }
    }
  `,
})
export class DealDetailsDataComponent {
  readonly dealDetails = input.required<DealDetails>();
  /** Partnerships for this deal that other agencies have proposed. */
  readonly proposals = input<ProposalLists>();
  readonly websiteID = input('');

  protected readonly opened = inject(OpenedDeal);
  protected readonly people = inject(UserActions);

  /**
   * Both conditions are needed: cards and other kinds of deals have no properties here, and
   * neither does a revision of a default deal.
   */
  protected readonly hasProperties = computed(
    () => this.opened.pipelineType() === 'default' && !this.opened.isRevision(),
  );
  /**
   * A revision gets an empty list, whatever fields its deal carries.
   */
  protected readonly otherInformationDetails = computed(() =>
    this.opened.isRevision() ? [] : otherInformation(this.dealDetails().deal.fields),
  );
  /**
   * `undefined` both before the proposals have arrived and when the list is empty, so one check is
   * enough to leave the block out. Otherwise the deal goes along twice, as its key and as the
   * whole item.
   */
  protected readonly partnerships = computed(() => {
    const [{ deal }, proposals] = [this.dealDetails(), this.proposals()?.proposals];
    if (!proposals?.length) return undefined;
    return { itemDbId: deal.db_id!, proposals, proposalType: LinkTargetType.Deal, item: deal };
  });
}
