import type { CalendarItem } from '#calendar/calendar-item';
import { contactName } from '#contacts/contact';
import { type FieldGroups, type CustomFieldValue, findField } from '#core/fields/custom-field';
import { plainToHtml } from '#core/markup/escape-html';
import { dialledNumber } from '#core/masks/phone-number';
import { digitsOf } from '#core/texts/digits';
import type { UserProfile } from '#core/user/user-profile';
import type { TextTemplate, TextTemplateListReply, TextTemplateTransformLink } from '../text-template';

export interface WhatsAppPhone {
  number: string;
  country_code?: string;
  type?: string;
}

/** What a contact, a row of a list and a party of a lease or document have in common. */
export interface WhatsAppContact {
  db_id: string | number;
  type?: string;
  contact_type?: string;
  fullname?: string;
  name?: string;
  profile_image_url?: string | null;
  phones?: readonly WhatsAppPhone[];
  phone?: WhatsAppPhone | readonly WhatsAppPhone[] | null;
  cellphone?: WhatsAppPhone | null;
  fields?: FieldGroups | null;
  field_values?: readonly CustomFieldValue[];
}

export interface MessageProperty {
  db_id: string;
  code: string;
  address?: string;
  address_complement?: string;
  /** The property's public address. */
  link?: string;
}

export interface WhatsAppDeal {
  db_id: string | null;
  title: string;
}

const kindOf = ({ type, contact_type }: WhatsAppContact): string => type || contact_type || '';

/** WhatsApp needs numbers with their country code. */
const wholeNumber = ({ number, country_code }: WhatsAppPhone): string => digitsOf(dialledNumber(number, country_code));

/** Without a phone, WhatsApp asks for the recipient. */
export function whatsAppAddress(phone: WhatsAppPhone | undefined, message: string): string {
  return `https://wa.me/${phone ? wholeNumber(phone) : ''}${message ? `?text=${encodeURIComponent(message.toWellFormed())}` : ''}`;
}

/** The contact's phones, each once: first those of the configurable fields. */
export function phonesOf(contact: WhatsAppContact | undefined, given?: WhatsAppPhone): WhatsAppPhone[] {
  const inFields = (
    findField(contact?.fields, 'phone') ?? contact?.field_values?.find(({ field_id }) => field_id === 'phone')
  )?.value;
  const all = [inFields as WhatsAppPhone[] | undefined, contact?.phones ?? contact?.phone, contact?.cellphone, given]
    .flat()
    .filter((phone): phone is WhatsAppPhone => !!digitsOf(phone?.number));
  return all.filter((phone, at) => all.findIndex((other) => wholeNumber(other) === wholeNumber(phone)) === at);
}

/** Returns the tapped phone, or else a mobile phone. */
export function likelyPhone(phones: readonly WhatsAppPhone[], given?: WhatsAppPhone): WhatsAppPhone | undefined {
  const tapped = given && phones.find((phone) => wholeNumber(phone) === wholeNumber(given));
  return tapped ?? phones.find(({ type }) => type === 'cellphone') ?? phones[0];
}

/** The user's own templates, then the shared ones. */
export function whatsAppTemplates({ text_templates: { whatsapp } }: TextTemplateListReply): TextTemplate[] | undefined {
  return whatsapp && [...whatsapp.templates, ...whatsapp.shared_templates];
}

/** Finds the template by its key, or else by its title: agencies may have replaced the product's template. */
export function preselected(
  templates: readonly TextTemplate[],
  key: string,
  forDocument: boolean,
): TextTemplate | undefined {
  const title = forDocument ? 'Documento solicitado' : 'Imóvel liberado para locação online';
  return templates.find(({ db_id }) => db_id === key) ?? templates.find((template) => template.title.includes(title));
}

export function transformLinkOf(
  contact: WhatsAppContact | undefined,
  properties: readonly MessageProperty[],
  documentKey?: string | number | null,
  dealKey?: string | null,
): TextTemplateTransformLink {
  return {
    ...(contact && { contact: { contact_id: String(contact.db_id), contact_type: kindOf(contact) } }),
    properties: properties.map(({ code, db_id }) => ({ code, db_id })),
    ...(documentKey && { document: { db_id: String(documentKey) } }),
    ...(dealKey && { deal: { deal_key: dealKey } }),
  };
}

/** The finished activity that records the sent message. */
export function sentActivity(
  contact: WhatsAppContact,
  message: string,
  user: UserProfile,
  deal?: WhatsAppDeal,
): Partial<CalendarItem> {
  const now = new Date().toISOString();
  return {
    initial_date: now,
    final_date: now,
    title: `WhatsApp enviado para ${contactName(contact)}`,
    description: plainToHtml(message),
    parent: { db_id: String(contact.db_id), type: kindOf(contact) },
    done: true,
    user: { uid: user.uid, fullname: user.fullname },
    item_type: 'whatsapp',
    timezone: -3,
    links_timeline: deal?.db_id ? [{ link_id: deal.db_id, title: deal.title, type: 'Deal' }] : [],
  };
}
