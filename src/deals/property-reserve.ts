import { fill } from '#core/utils/fill';

/** What to do with a reserve that the contact has already. */
export const PropertyReserveAction = { Close: 0, OpenReserve: 1, ReserveToProposal: 2 } as const;
export type PropertyReserveAction = (typeof PropertyReserveAction)[keyof typeof PropertyReserveAction];

export const PropertyReserveCardType = { ContactReserveFound: 0, ProposalReserveFound: 1 } as const;
export type PropertyReserveCardType = (typeof PropertyReserveCardType)[keyof typeof PropertyReserveCardType];

/** The screen that has opened a reserve's details. */
export const PropertyReserveParentPage = { deal: 0, other: 1, property: 2 } as const;
export type PropertyReserveParentPage = (typeof PropertyReserveParentPage)[keyof typeof PropertyReserveParentPage];

/** Only proposals are pending or accepted; what belongs to a won deal says so. */
export type ReserveStatus = 'active' | 'canceled' | 'expired' | 'pending' | 'accepted' | 'deal_win';

/** What a proposal may offer for a rent. */
export const reserveGuarantees = ['bail', 'guarantor', 'surety_bond'] as const;

/** The property as a reserve shows it. */
export interface ReservedProperty {
  db_id: string;
  code: string;
  address: string;
  address_complement: string;
  neighborhood: string;
  city: string;
  image_url: string;
  available_digital_real_estate: boolean;
  status: string;
  property_situation: string;
}

/** What the form needs of a property: a whole one will do, and so does what a visit tells of it. */
export interface PropertyToReserve extends Partial<Omit<ReservedProperty, 'db_id' | 'image_url'>> {
  db_id: string | null;
  cover_photo?: { url?: string | null } | null;
  vacation_rental?: boolean;
}

/** Holds a property for a contact during some days, or proposes a value for it. */
export interface PropertyReserve {
  /** Null until the server knows the reserve. */
  db_id: number | null;
  code: string;
  /** A proposal always belongs to a deal. */
  proposal: boolean;
  status: ReserveStatus;
  /** "rent", "sale" or "vacation_rental". */
  finality: string;
  /** Instants in UTC. */
  start: string;
  end: string;
  value: number;
  property_id: number | null;
  property: ReservedProperty | null;
  contact_id: string | null;
  contact_type: string;
  contact_name: string;
  contact_image_url: string | null;
  /** Empty for none. */
  deal_id: string;
  deal_title: string;
  /** The uid of the broker who is responsible; empty for none. */
  user_id: string;
  user_name: string;
  user_image_url: string | null;
  /** What a proposal offers for a rent. */
  guarantee: { bail?: boolean; guarantor?: boolean; surety_bond?: boolean };
  description: string;
}

export function fillPropertyReserve(reserve: Partial<PropertyReserve> = {}): PropertyReserve {
  return fill<PropertyReserve>(
    {
      db_id: null,
      code: '',
      proposal: false,
      status: 'active',
      finality: '',
      start: '',
      end: '',
      value: 0,
      property_id: null,
      property: null,
      contact_id: null,
      contact_type: '',
      contact_name: '',
      contact_image_url: null,
      deal_id: '',
      deal_title: '',
      user_id: '',
      user_name: '',
      user_image_url: null,
      guarantee: {},
      description: '',
    },
    reserve,
  );
}

/** The last proposal of the list that is neither canceled nor over. */
export function activeProposal(reserves: readonly PropertyReserve[], now = Date.now()): PropertyReserve | undefined {
  return reserves.findLast(
    (reserve) => reserve.proposal && reserve.status !== 'canceled' && Date.parse(reserve.end) >= now,
  );
}

/** What a deal's interest is called in its reserves. */
export const finalityOf = (interest = ''): string => (interest === 'buy' ? 'sale' : interest);

/** What was canceled, or has ended in a won deal, stays as it is. */
export const isSettled = ({ status }: Pick<PropertyReserve, 'status'>): boolean =>
  status === 'canceled' || status === 'deal_win';
