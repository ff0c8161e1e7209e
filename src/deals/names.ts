import type { Contact } from '#contacts/contact';
import type { NetworkProposal, ProposalLists } from '#networks/network-proposal';
import type { Property } from '#properties/property';
import type { LinkTargetType } from '#core/utils/enumerations';
import type { BoardConditions } from './board/filter/saved-filter-rules';
import type { UserItem } from './board/filter/user-choices';
import type { CommissionReportRequest } from './commission-report';
import type { Deal, DealDetails } from './deal';
import type { DealFilter, DealFilterFieldOption } from './deal-filter';
import type { DealLoss, DealLostReason } from './pipelines/deal-lost-reason';
import type { DealRotation, DealRotationFilter } from './deal-rotation';
import type { DealSearchProfile } from './deal-search-profile';
import type { Pipeline, PipelineGroup } from './pipelines/pipeline';
import type { PropertyReserve, PropertyToReserve } from './property-reserve';
import type { DealRotationFormMode } from './rotation/rotation-rules';
import type { DeletionChoice } from './set-up/stage-rules';

/** Whom a deal is with, as contacts, searches and e-mails know them. */
export interface DealPartner {
  db_id: string;
  /** "person", "organization" or "lead", in any case. */
  type: string;
  name?: string;
  fullname?: string;
  firstname?: string;
  lastname?: string;
  code?: string;
  profile_image_url?: string | null;
}

declare module '#core/navigation/names' {
  interface Screens {
    /** A statement with `commissionStatement`, one entry's receipt with `dealCommission`, else the agency's receipt. */
    CommissionReportsComponent: Opens<Omit<CommissionReportRequest, 'device'> & { contact?: DealPartner | null }>;
    /** `deal_id` is the key or the code, VND-12. */
    'deal/details': Opens<{
      deal_id: RecordKey;
      deal_urlsafe?: string;
      deal_database?: string;
      pipelineGroupSelected?: PipelineGroup | null;
      pipelineOtherDeals?: boolean;
      hasBackButton?: boolean;
    }>;
    /** Saves an edited profile by itself and closes with it; the opener then reads the deal again. */
    'deal/details/property-details': Opens<
      { propertyProfile: DealSearchProfile; deal: Deal; readyOnly?: boolean; locale?: string },
      DealSearchProfile
    >;
    /** Closes with the filter's key after a change, with true when it is new or deleted. */
    DealFilterFieldComponent: Opens<
      {
        dealFilters: readonly DealFilter[];
        dealFiltersFields: readonly DealFilterFieldOption[];
        pipelineGroupSelected: PipelineGroup;
        userPopoverItems: readonly UserItem[];
        dealStatusList: readonly string[];
        dealTypeList: readonly string[];
        admin?: boolean;
        filterId?: number;
        currentFilterParams: BoardConditions;
      },
      boolean | number
    >;
    /**
     * Works on a copy. Closes with a new deal as it is stored, or with an edited one as it was typed, whose new entries
     * have no keys until it is read again. Whoever may only read commissions can't change them, whatever is passed.
     */
    DealFormComponent: Opens<
      {
        deal_details?: DealDetails;
        contact?: DealPartner;
        /** The given contact can be exchanged. */
        contactDealLink?: boolean;
        /** No pipeline group is chosen beforehand. */
        createDealBySearch?: boolean;
        locale?: string;
        pipelineGroupSelected?: PipelineGroup | null;
        propertyReserves?: readonly PropertyReserve[];
        blockCommission?: boolean;
        formSection?: 'deal-form-profile' | 'deal-commission';
        add_participants?: boolean;
      },
      Deal
    >;
    /** Closes with true when it has stored new links. */
    DealLinkFormComponent: Opens<{ deal: Deal }, true>;
    DealProfileSelectComponent: Opens<{ deal_id: RecordKey }, DealSearchProfile>;
    DealRevisionPage: Opens<{ deal: DealDetails }>;
    DealRotationFormComponent: Opens<{ mode: DealRotationFormMode; dealRotation: DealRotation }, true>;
    DealSearchComponent: Opens<
      { contact_id?: RecordKey; contact_type?: string; showAddButton?: boolean; pipeline_type?: string },
      Deal
    >;
    DealSelectPipelineComponent: Opens<
      {
        pipelineGroups: readonly PipelineGroup[];
        currentPipelineId?: number | null;
        currentPipelineGroup?: PipelineGroup | null;
      },
      Pipeline
    >;
    deals: Opens<{ filterParams?: string }>;
    'deals-rotation': Opens;
    DealsMatchingProfileComponent: Opens<{ property: Property; database?: string }>;
    DealsRotationFilterComponent: Opens<{ dealRotationParams?: DealRotationFilter }, DealRotationFilter>;
    /** `typed` is an earlier answer that couldn't be saved. */
    LostReasonFormComponent: Opens<{ dealsLostReasons: readonly DealLostReason[]; typed?: DealLoss }, DealLoss>;
    PipelineGroupDeleteOverflowComponent: Opens<
      {
        pipelineToDelete?: Pipeline;
        pipelineGroupToDelete?: PipelineGroup;
        currentPipelineGroup: PipelineGroup;
        pipelineGroups: readonly PipelineGroup[];
      },
      DeletionChoice | false
    >;
    /** What it has saved or deleted stands in the stored choice of the board's group. */
    PipelineGroupFormPage: Opens<
      {
        pipelineGroup?: PipelineGroup;
        pipelineGroups?: readonly PipelineGroup[];
        accountType?: string;
        dealStageName?: string;
      },
      true
    >;
    /** Closes with an edited copy, which the opener saves. `typed` is an earlier one that couldn't be saved. */
    ProfileFormComponent: Opens<
      { profile?: DealSearchProfile; deal?: Deal; locale?: string; typed?: DealSearchProfile },
      DealSearchProfile
    >;
    /** Closes with the reserve if it was changed and saved. A number from 0 on asks its opener to delete it. */
    PropertyReserveDetailsComponent: Opens<
      { reserve: PropertyReserve; reserveIndex?: number; parentPage?: number; dealValue?: number },
      PropertyReserve | number
    >;
    PropertyReserveFormComponent: Opens<
      {
        property?: PropertyToReserve;
        canRemoveProperty?: boolean;
        dealId?: string;
        dealTitle?: string;
        dealInterest?: string;
        dealValue?: number;
        contact?: Contact | null;
        proposal?: boolean;
        reserveId?: RecordKey;
      },
      PropertyReserve
    >;
    /** The partnership proposals that wait for an answer. */
    ProposalsListComponent: Opens<{ proposalType: LinkTargetType }>;
    'settings/deal-lost-reason': Opens;
    'settings/pipelines': Opens;
  }

  interface Blocks {
    'contact-deals': Shows<
      { contact: Contact; contactType: string; properties?: Contact['properties'] },
      { showDealDetails: string }
    >;
    /** The partnership proposals on an item that wait for an answer. Every read of them is reported. */
    'proposal-slide-items': Shows<
      { itemDbId: string; proposal: LinkTargetType; slideFixed?: boolean },
      { proposalsFound: ProposalLists }
    >;
    /** The partners with whom an item is shared; it draws its own card, and nothing without proposals. */
    'proposals-details': Shows<{
      itemDbId: string;
      proposals: readonly NetworkProposal[];
      proposalType: LinkTargetType;
      item?: Deal | Property;
    }>;
    /** The reserves of a property or contact; it draws its own card, and nothing without reserves. */
    reserve: Shows<
      { parentType: 'property' | 'contact'; registerId: string; contactType?: string; showBadge?: boolean },
      { hasReserves: boolean }
    >;
  }
}
