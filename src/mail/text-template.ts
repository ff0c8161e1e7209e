/** The kinds of places that texts are written for, in the order of their tabs. */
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

/** An agency that neither sells nor lets properties has no use for these. */
export const NOT_FOR_SAAS: readonly TextTemplateGroup[] = ['lease', 'property', 'digital_real_estate', 'ai'];

/** Messages and instructions know no markup. */
export function isPlainGroup(group: TextTemplateGroup): boolean {
  return group === 'whatsapp' || group === 'ai';
}

export const TextTemplatePageStateEnum = { Read: 0, Edit: 1, Create: 2 } as const;
export type TextTemplatePageStateEnum = (typeof TextTemplatePageStateEnum)[keyof typeof TextTemplatePageStateEnum];

/** Opened to pick a template, or to manage them. */
export const TextTemplateViewTypeEnum = { list: 0, edit: 1 } as const;
export type TextTemplateViewTypeEnum = (typeof TextTemplateViewTypeEnum)[keyof typeof TextTemplateViewTypeEnum];

/** The name of the owner of what came with the product. */
export const PRODUCT = 'Kavori';

/** A text that is used again and again. */
export interface TextTemplate {
  /** Empty until the server knows it. */
  db_id: string;
  title: string;
  /** Markup; a plain text in some groups. Parameters such as "{{cliente.nome}}" stand for what a record says. */
  body: string;
  group_name: TextTemplateGroup;
  /** The language of who wrote it. */
  locale: string;
  user: { db_id: string; name: string; profile_image_url?: string | null };
  /** Only its owner sees it. */
  private: boolean;
  send_email: boolean;
  /** Of what came with the product: it can be restored, never deleted. */
  template_default_id?: string;
}

export function newTextTemplate(given: Pick<TextTemplate, 'group_name' | 'locale' | 'user'>): TextTemplate {
  return { db_id: '', title: '', body: '', private: false, send_email: false, ...given };
}

export interface TextTemplateGroupLists {
  templates: TextTemplate[];
  /** Of other users. */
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
  /** The key of its label. */
  name: string;
  /** What stands for it in a text. */
  text_template_parameter: string;
}

export type TextTemplateFieldGroups = Record<string, TextTemplateField[]>;

/** A record that a text speaks of. */
export interface TextRecord {
  type: 'person' | 'organization' | 'lead' | 'property' | 'lease' | 'contract' | 'real_estate';
  db_id: string;
  code: string;
  name: string;
  /** Whether the user may change it. */
  editable: boolean;
}

/** A field that stands bare in a text, with what its record says by now. */
export interface BareField {
  /** As it stands between its braces. */
  field: string;
  /** Empty where the record still lacks it. */
  value: string;
  /** The translation key of its name; empty for what no record has. */
  label: string;
  /** Where one is linked. */
  record?: TextRecord;
}

/** The records that fill a text in. The editors of e-mails name them in one way, WhatsApp in another. */
export interface TextTemplateTransformLink {
  contacts?: { type: string; db_id: string }[];
  property?: { db_id?: string };
  contact?: { contact_id: string; contact_type: string };
  properties?: { code: string; db_id: string }[];
  /** One that is being written brings its name. */
  document?: { db_id: string; name?: string };
  /** Without these three, what is running or next with the contact is taken. */
  lease?: { db_id: string };
  contract?: { db_id: string };
  visit?: { db_id: string };
  deal?: { deal_key: string };
}

/** How the screen of the templates is opened. */
export interface TextTemplatesParams {
  /** The group that is shown first. */
  pageOrigin?: TextTemplateGroup | 'contacts';
  transform?: boolean;
  /** The records that a picked template is filled in for. */
  transformLink?: TextTemplateTransformLink;
  excludeTabs?: readonly string[];
  viewType?: TextTemplateViewTypeEnum;
  accountType?: string;
}

/** Opens the screen of the templates to pick one of a single group. */
export function pickFromGroup(group: TextTemplateGroup): TextTemplatesParams {
  const excludeTabs = textTemplateGroups.filter((other) => other !== group);
  return { pageOrigin: group, transform: true, viewType: TextTemplateViewTypeEnum.list, excludeTabs };
}

/** The product's own WhatsApp templates that screens ask for. */
export const WhatsAppTemplateKey = {
  documentRequested: 'whatsapp-documento-solicitado',
  rentalReleased: 'whatsapp-locacao-online',
} as const;
