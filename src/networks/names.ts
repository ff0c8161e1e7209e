import type { UserProfile } from '#core/user/user-profile';
import type { Deal } from '#deals/deal';
import type { Property } from '#properties/property';
import type { Network } from './network';
import type { NetworkPost, PostOwnerType } from './network-post';
import type { ItemNetworkInfo } from './network-proposal';

declare module '#core/navigation/names' {
  interface Screens {
    'network-details': Opens<{ database: string }>;
    /** Closes with the saved text; with false when nothing was saved. */
    PostEditModalComponent: Opens<
      { network_database?: string; postParent: PostOwnerType; user?: UserProfile; post?: NetworkPost },
      string | false
    >;
    /** A partner agency's page, as a modal. */
    RealEstatePage: Opens<{ database: string }>;
    /** `database` or `network` names the entry to show: a network, or the agency itself. */
    networks: Opens<{ database?: string; network?: Network }>;
    /** Edits a copy of the network. It closes once `refreshNetwork` has read what was saved. */
    NetworkWizardComponent: Opens<{ network: Network; refreshNetwork: () => Promise<unknown> }, Network>;
  }

  interface Blocks {
    'network-proposal': Shows<
      {
        proposalType: number;
        networkInfo: ItemNetworkInfo;
        itemDbId?: string;
        itemCode?: string;
        proposal?: Property['proposal'] | Deal['proposal'];
        deal?: Deal;
        property?: Property;
      },
      { proposed: void }
    >;
  }
}
