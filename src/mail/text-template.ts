import { fill } from '#core/utils/fill';

/** What the texts are written for, in the order of the tabs. */
export const textTemplateGroups = [
  'system',
  'emails',
  'whatsapp',
  'ai',
  'contact',
  'deal',
  'property',
  'lease',
  'contract',
  'invoice',
  'digital_real_estate',
] as const;
export type TextTemplateGroup = (typeof textTemplateGroups)[number];

/** Groups that agencies without properties don't have. */
export const NOT_FOR_SAAS: readonly TextTemplateGroup[] = ['lease', 'property', 'digital_real_estate', 'ai'];

/** Whether texts of the group have no markup. */
export function isPlainGroup(group: TextTemplateGroup): boolean {
  return group === 'whatsapp' || group === 'ai';
}

export const TextTemplatePageStateEnum = { Read: 0, Edit: 1, Create: 2 } as const;
export type TextTemplatePageStateEnum = (typeof TextTemplatePageStateEnum)[keyof typeof TextTemplatePageStateEnum];

/** `list` picks a template, `edit` manages them. */
export const TextTemplateViewTypeEnum = { list: 0, edit: 1 } as const;
export type TextTemplateViewTypeEnum = (typeof TextTemplateViewTypeEnum)[keyof typeof TextTemplateViewTypeEnum];

/** The owner's name for templates that came with the product. */
export const PRODUCT = 'Kavori';

export interface TextTemplate {
  /** Empty until the template is saved. */
  db_id: string;
  title: string;
  /** Markup, or plain text (see `isPlainGroup`). Fields such as "{{cliente.nome}}" are filled in from records. */
  body: string;
  group_name: TextTemplateGroup;
  /** The author's language. */
  locale: string;
  user: { db_id: string; name: string; profile_image_url?: string | null };
  /** Visible only to its owner. */
  private: boolean;
  send_email: boolean;
  /** Set for the product's templates, which can be restored but not deleted. */
  template_default_id?: string;
}

export function newTextTemplate(given: Pick<TextTemplate, 'group_name' | 'locale' | 'user'>): TextTemplate {
  return { db_id: '', title: '', body: '', private: false, send_email: false, ...given };
}

/** Fills every known field of a stored template. */
export function fillTextTemplate(given: Partial<TextTemplate>): TextTemplate {
  const user = { db_id: '', name: '' };
  return fill<TextTemplate>(newTextTemplate({ group_name: 'emails', locale: '', user }), given);
}

export interface TextTemplateGroupLists {
  templates: TextTemplate[];
  /** Templates of other users. */
  shared_templates: TextTemplate[];
}

export interface TextTemplateListReply {
  cursor: string;
  /** The groups that the user may see, in the order of their tabs. */
  text_templates: Partial<Record<TextTemplateGroup, TextTemplateGroupLists>>;
}

export interface TextTemplateSearchReply {
  cursor: string;
  text_templates: TextTemplate[];
}

export interface TextTemplateField {
  /** The translation key of its label. */
  name: string;
  /** The field as it stands in a text, "{{cliente.nome}}". */
  text_template_parameter: string;
}

export type TextTemplateFieldGroups = Record<string, TextTemplateField[]>;

/** The records that fill in a text. E-mails send `contacts` and `property`, WhatsApp `contact` and `properties`. */
export interface TextTemplateTransformLink {
  contacts?: { type: string; db_id: string }[];
  property?: { db_id?: string };
  contact?: { contact_id: string; contact_type: string };
  properties?: { code: string; db_id: string }[];
  /** A document that isn't saved yet has only a name. */
  document?: { db_id: string; name?: string };
  /** Without these, the server uses the contact's running agreements and deal, and next visit. */
  lease?: { db_id: string };
  contract?: { db_id: string };
  visit?: { db_id: string };
  deal?: { deal_key: string };
}

export interface TextTemplatesParams {
  /** The first tab. */
  pageOrigin?: TextTemplateGroup | 'contacts';
  transform?: boolean;
  /** The records that fill in the picked template. */
  transformLink?: TextTemplateTransformLink;
  excludeTabs?: readonly string[];
  viewType?: TextTemplateViewTypeEnum;
  accountType?: string;
}

/** The parameters for picking a template of a single group. */
export function pickFromGroup(group: TextTemplateGroup): TextTemplatesParams {
  const excludeTabs = textTemplateGroups.filter((other) => other !== group);
  return { pageOrigin: group, transform: true, viewType: TextTemplateViewTypeEnum.list, excludeTabs };
}

/** Keys of the product's WhatsApp templates. */
export const WhatsAppTemplateKey = {
  documentRequested: 'whatsapp-documento-solicitado',
  rentalReleased: 'whatsapp-locacao-online',
} as const;
