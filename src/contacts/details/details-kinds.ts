import { type Destination, destination } from '#core/navigation/destination';
import type { Screen } from '#core/navigation/screen';
import {
  type ContactKind,
  type ContactTab,
  ContactTabEnum,
  ContactTypeEnum,
  type MailRecipientType,
  MailRecipientTypeEnum,
} from '../contact-enums';

/** What differs between the details of persons, organizations and leads. */
export interface DetailsKind {
  type: ContactKind;
  /** The area of the access rules, and the kind of the review card. */
  area: 'contact' | 'lead';
  tabs: readonly ContactTab[];
  mailRecipientType: MailRecipientType;
  /** The screen with the list of this kind. */
  list: Destination;
  /** Translation keys. */
  title: string;
  failed: string;
  /** Shown after the deletion; empty for persons, whose list says enough. */
  deleted: string;
}

const { activities, data, deals, finances } = ContactTabEnum;
const contact = {
  area: 'contact',
  tabs: [activities, data, deals, finances],
  mailRecipientType: MailRecipientTypeEnum.Contact,
  list: destination('contacts-page', { show: 'all' }),
  title: 'contact',
} as const satisfies Partial<DetailsKind>;

export const personKind: DetailsKind = {
  ...contact,
  type: ContactTypeEnum.person,
  failed: 'person_get_error',
  deleted: '',
};

export const organizationKind: DetailsKind = {
  ...contact,
  type: ContactTypeEnum.organization,
  failed: 'organization_get_error',
  deleted: 'contact_deleted',
};

export const leadKind: DetailsKind = {
  type: ContactTypeEnum.lead,
  area: 'lead',
  tabs: [activities, data],
  mailRecipientType: MailRecipientTypeEnum.Lead,
  list: destination('leads-page', { code: 'all' }),
  title: 'lead',
  failed: 'lead_details_error',
  deleted: 'lead_deleted',
};

/** Whether the details are a separate screen, and not beside a list. */
export function isOwnScreen({ name }: Screen): boolean {
  return name.endsWith('DetailsComponent');
}
