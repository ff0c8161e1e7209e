import { fill } from '#core/utils/fill';

/** What the user wants to do with a reserve that the contact already has. */
export const PropertyReserveAction = { Close: 0, OpenReserve: 1, ReserveToProposal: 2 } as const;
export type PropertyReserveAction = (typeof PropertyReserveAction)[keyof typeof PropertyReserveAction];

export const PropertyReserveCardType = { ContactReserveFound: 0, ProposalReserveFound: 1 } as const;
export type PropertyReserveCardType = (typeof PropertyReserveCardType)[keyof typeof PropertyReserveCardType];

/** The screen that has opened a reserve's details. */
export const PropertyReserveParentPage = { deal: 0, other: 1, property: 2 } as const;
export type PropertyReserveParentPage = (typeof PropertyReserveParentPage)[keyof typeof PropertyReserveParentPage];

export const PropertyReserveStatus = { Active: 'active', Canceled: 'canceled', Expired: 'expired' } as const;
export type PropertyReserveStatus = (typeof PropertyReserveStatus)[keyof typeof PropertyReserveStatus];

/** Only proposals can be pending or accepted. "deal_win" marks the reserve with which a deal was won. */
export type ReserveStatus = PropertyReserveStatus | 'pending' | 'accepted' | 'deal_win';

/** With these statuses, a reserve holds its property. */
export const HOLDING: readonly ReserveStatus[] = [PropertyReserveStatus.Active, 'pending', 'accepted'];

/** Guarantees that a rental proposal can offer. */
export const reserveGuarantees = ['bail', 'guarantor', 'surety_bond'] as const;

/** The reserved property, as far as reserves show it. */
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

/** The fields of a property that the form needs. Whole properties and those of visits have them. */
export interface PropertyToReserve extends Partial<Omit<ReservedProperty, 'db_id' | 'image_url'>> {
  db_id: string | null;
  cover_photo?: { url?: string | null } | null;
  vacation_rental?: boolean;
}

/** Reserves a property for a contact for some days, or proposes a price for it. */
export interface PropertyReserve {
  /** Null until the server knows the reserve. */
  db_id: number | null;
  code: string;
  /** Whether this is a proposal. Proposals always belong to a deal. */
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
  /** Empty if the reserve has no deal. */
  deal_id: string;
  deal_title: string;
  /** The uid of the responsible broker, or an empty text. */
  user_id: string;
  user_name: string;
  user_image_url: string | null;
  /** The guarantees offered by a rental proposal. */
  guarantee: { bail?: boolean; guarantor?: boolean; surety_bond?: boolean };
  description: string;
}

export function fillPropertyReserve(reserve: Partial<PropertyReserve> = {}): PropertyReserve {
  return fill<PropertyReserve>(
    {
      db_id: null,
      code: '',
      proposal: false,
      status: PropertyReserveStatus.Active,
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

/** The last proposal that is neither canceled nor expired. */
export function activeProposal(reserves: readonly PropertyReserve[], now = Date.now()): PropertyReserve | undefined {
  return reserves.findLast(
    (reserve) =>
      reserve.proposal && reserve.status !== PropertyReserveStatus.Canceled && Date.parse(reserve.end) >= now,
  );
}

/** Reserves say "sale" where deals say "buy". */
export const finalityOf = (interest = ''): string => (interest === 'buy' ? 'sale' : interest);

/** Canceled reserves and those of won deals can't be changed. */
export const isSettled = ({ status }: Pick<PropertyReserve, 'status'>): boolean =>
  status === PropertyReserveStatus.Canceled || status === 'deal_win';
