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

/** The contact of a deal, as contacts, searches and e-mails provide it. */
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
    /**
     * Shows the statement with `commissionStatement`, the receipt of one commission with `dealCommission`, else the
     * agency's receipt.
     */
    CommissionReportsComponent: Opens<Omit<CommissionReportRequest, 'device'> & { contact?: DealPartner | null }>;
    /** `deal_id` is the key, or a code such as "VND-12". */
    'deal/details': Opens<{
      deal_id: RecordKey;
      deal_urlsafe?: string;
      deal_database?: string;
      pipelineGroupSelected?: PipelineGroup | null;
      pipelineOtherDeals?: boolean;
      hasBackButton?: boolean;
    }>;
    /** Saves the edited profile and closes with it. The caller then reads the deal again. */
    'deal/details/property-details': Opens<
      { propertyProfile: DealSearchProfile; deal: Deal; readyOnly?: boolean; locale?: string },
      DealSearchProfile
    >;
    /** Closes with the filter's key after a change, and with true if the filter was created or deleted. */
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
     * Closes with the saved deal. After an edit, new entries in it have no keys until the deal is read again. Users who
     * may only read commissions can't change them, whatever parameters are passed.
     */
    DealFormComponent: Opens<
      {
        deal_details?: DealDetails;
        contact?: DealPartner;
        /** Whether the user can choose another contact than the given one. */
        contactDealLink?: boolean;
        /** Whether the form opens without a pipeline group. */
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
    /** Closes with true after saving new links. */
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
    LostReasonFormComponent: Opens<{ dealsLostReasons: readonly DealLostReason[] }, DealLoss>;
    PipelineGroupDeleteOverflowComponent: Opens<
      {
        pipelineToDelete?: Pipeline;
        pipelineGroupToDelete?: PipelineGroup;
        currentPipelineGroup: PipelineGroup;
        pipelineGroups: readonly PipelineGroup[];
      },
      DeletionChoice | false
    >;
    /** The saved or deleted group is stored in `pipelineGroupSelected`. */
    PipelineGroupFormPage: Opens<
      {
        pipelineGroup?: PipelineGroup;
        pipelineGroups?: readonly PipelineGroup[];
        accountType?: string;
        dealStageName?: string;
      },
      true
    >;
    /** Closes with an edited copy, which the caller saves. `typed` is an earlier one that couldn't be saved. */
    ProfileFormComponent: Opens<
      { profile?: DealSearchProfile; deal?: Deal; locale?: string; typed?: DealSearchProfile },
      DealSearchProfile
    >;
    /**
     * Closes with the reserve if it was changed and saved, or with its `reserveIndex` if the caller has to delete it.
     */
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
    ProposalsListComponent: Opens<{ proposalType: LinkTargetType }>;
    'settings/deal-lost-reason': Opens;
    'settings/pipelines': Opens;
  }

  interface Blocks {
    'contact-deals': Shows<
      { contact: Contact; contactType: string; properties?: Contact['properties'] },
      { showDealDetails: string }
    >;
    /** The partnership proposals for an item that wait for an answer. Emits after every read. */
    'proposal-slide-items': Shows<
      { itemDbId: string; proposal: LinkTargetType; slideFixed?: boolean },
      { proposalsFound: ProposalLists }
    >;
    /** The partners with whom an item is shared, as a card. Hidden without proposals. */
    'proposals-details': Shows<{
      itemDbId: string;
      proposals: readonly NetworkProposal[];
      proposalType: LinkTargetType;
      item?: Deal | Property;
    }>;
    /** The reserves of a property or contact, as a card. Hidden without reserves. */
    reserve: Shows<
      { parentType: 'property' | 'contact'; registerId: string; contactType?: string; showBadge?: boolean },
      { hasReserves: boolean }
    >;
  }
}
