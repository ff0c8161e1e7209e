import type { UserProfile } from '#core/user/user-profile';
import type { Deal } from '#deals/deal';
import type { Property } from '#properties/property';
import type { NetworkPost, PostOwnerType } from './network-post';
import type { ItemNetworkInfo } from './network-proposal';

declare module '#core/navigation/names' {
  interface Screens {
    'network-details': Opens<{ database: string }>;
    networks: Opens<{ database?: string }>;
    /** Closes with the saved text; with false when nothing was saved. */
    PostEditModalComponent: Opens<
      { network_database?: string; postParent: PostOwnerType; user?: UserProfile; post?: NetworkPost },
      string | false
    >;
    /** A partner agency's page, as a modal. */
    RealEstatePage: Opens<{ database: string }>;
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
