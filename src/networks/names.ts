import type { UserProfile } from '#core/user/user-profile';
import type { Deal } from '#deals/deal';
import type { Property } from '#properties/property';
import type { Network } from './network';
import type { NetworkPost, PostOwnerType } from './network-post';
import type { ItemNetworkInfo } from './network-proposal';

declare module '#core/navigation/names' {
  interface Screens {
    'network-details': Opens<{ database: string }>;
    /** Closes with the saved text, or with false if nothing was saved. */
    PostEditModalComponent: Opens<
      { network_database?: string; postParent: PostOwnerType; user?: UserProfile; post?: NetworkPost },
      string | false
    >;
    /** A partner agency's page in a dialog. */
    RealEstatePage: Opens<{ database: string }>;
    /** `database` or `network` selects the entry to show: a network or the agency itself. */
    networks: Opens<{ database?: string; network?: Network }>;
    /** Edits a copy of the network. Closes after `refreshNetwork` has read the saved network. */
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
