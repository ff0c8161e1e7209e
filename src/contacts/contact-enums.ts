import { bothWays } from '#core/utils/both-ways';

/** The kind of a contact, as the server writes it in records and paths. */
export const ContactTypeEnum = {
  person: 'person',
  organization: 'organization',
  lead: 'lead',
  Revision: 'revision',
  Person: 'person',
  Organization: 'organization',
  Lead: 'lead',
} as const;
export type ContactKind = 'person' | 'organization' | 'lead';

/** The tabs of a contact's details, in their order. */
export const ContactTabEnum = { activities: 'activities', data: 'data', deals: 'deals', finances: 'finances' } as const;
export type ContactTab = keyof typeof ContactTabEnum;

/** What the list pane of the contacts and leads pages shows. */
export const ContainerViewEnum = bothWays({ List: 0, Filter: 1, Smartlist: 2 });
export type ContainerView = Extract<keyof typeof ContainerViewEnum, number>;

/** Which screen opened a contact form. */
export const ParentNameEnum = bothWays({
  contacts: 0,
  contactMessage: 1,
  financial: 2,
  leads: 3,
  lease: 4,
  contract: 5,
  mailContact: 6,
  mailView: 7,
});
export type ParentName = Extract<keyof typeof ParentNameEnum, number>;

/** What the contact link input looks for: users, realtors or contacts. */
export const ContactLinkTypeEnum = bothWays({ Manager: 0, Link: 1, Contact: 2 });
export type ContactLinkType = Extract<keyof typeof ContactLinkTypeEnum, number>;

export const MailRecipientTypeEnum = { Contact: 'Contact', Lead: 'Lead', User: 'User' } as const;
export type MailRecipientType = keyof typeof MailRecipientTypeEnum;

/** What the contact-or-user picker picks. */
export const SearchOptionEnum = { Contact: 'contact', User: 'user' } as const;
export type SearchOption = (typeof SearchOptionEnum)[keyof typeof SearchOptionEnum];

/** Which contacts that picker offers. */
export const SearchContactOptionEnum = {
  All: 'all',
  Contact: 'contact',
  Realtor: 'realtor',
  Organization: 'organization',
  Person: 'person',
} as const;
export type SearchContactOption = (typeof SearchContactOptionEnum)[keyof typeof SearchContactOptionEnum];
