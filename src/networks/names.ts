import type { Contact } from '#contacts/contact';
import type { Deal } from '#deals/deal';
import type { Property } from '#properties/property';

declare module '#core/navigation/names' {
  interface Screens {
    'network-details': Opens<{ database: string }>;
    networks: Opens<{ database?: string }>;
  }

  interface Blocks {
    'network-proposal': Shows<{
      proposalType: number;
      networkInfo: NonNullable<Contact['network'] | Property['network'] | Deal['network']>;
      itemDbId?: string;
      itemCode?: string;
      proposal?: Property['proposal'] | Deal['proposal'];
      deal?: Deal;
      property?: Property;
    }>;
  }
}
