import { hasProperties } from '#core/agency/has-properties';
import type { UserProfile } from '#core/user/user-profile';
import type { Call } from '#local/rest/api';
import { allows, type RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { NOT_FOR_SAAS, PRODUCT, type TextTemplate, type TextTemplateGroup } from '#mail/text-template';
import { type DefaultTemplate, defaultTemplates } from './default-templates.ts';
import { englishTemplates } from './english-templates.ts';

/** Clients get the code as `db_id`. Templates of the product keep the code of their default. */
export interface StoredTemplate extends Stored, Omit<TextTemplate, 'db_id' | 'user'> {
  /** The owner's uid; empty for the product's templates. */
  uid: string;
}
export type Template = Omit<StoredTemplate, 'db_id'>;
type Keeping = Pick<Services, 'db' | 'documents'>;
type Caller = Pick<Call, 'database' | 'user' | 'agency' | 'level'>;

export const textTemplates = openOnce<StoredTemplate>({ name: 'text_template' });

/** The right that a group's texts require. All users see the other groups. */
const GROUP_AREAS: Partial<Record<TextTemplateGroup, RuledArea>> = {
  ai: 'property',
  contact: 'contact',
  deal: 'deal',
  property: 'property',
  lease: 'lease_management',
  contract: 'lease_management',
  invoice: 'invoices',
  digital_real_estate: 'lease_management',
};

const ofHomes = new Set(defaultTemplates.filter((template) => template.ofHomes).map(({ key }) => key));

export function maySeeGroup({ agency, level }: Caller, group: TextTemplateGroup): boolean {
  if (!hasProperties(agency.account_type) && NOT_FOR_SAAS.includes(group)) return false;
  // The system sends these in the agency's name, so only administrators edit them.
  if (group === 'system') return agency.admin;
  const area = GROUP_AREAS[group];
  return !area || allows(level(area), 'read');
}

const asTemplate = (
  { key, send_email = false, ofHomes: _, ...content }: DefaultTemplate,
  locale: string,
): Template => ({
  ...content,
  code: key,
  locale,
  uid: '',
  private: false,
  send_email,
  template_default_id: key,
});

/** The product's templates in the agency's language. */
function defaultsOf(services: Keeping, database: string): Template[] {
  const language = agencyLanguage(services, database);
  return language.startsWith('en')
    ? defaultTemplates.map((template) => asTemplate({ ...template, ...englishTemplates[template.key] }, language))
    : defaultTemplates.map((template) => asTemplate(template, 'pt-BR'));
}

/** The agency's templates, with the product's where the agency hasn't changed them. */
function all(services: Keeping, database: string): Template[] {
  const stored = textTemplates(services).all(database);
  const changed = new Set(stored.map(({ code }) => code));
  return [...defaultsOf(services, database).filter(({ code }) => !changed.has(code)), ...stored];
}

/** Finds a template by its key, for other areas. */
export function textTemplate(services: Keeping, database: string, key: string): Template | undefined {
  return all(services, database).find(({ code }) => code === key);
}

export function shownTemplate(
  { documents }: Pick<Services, 'documents'>,
  { code, uid, db_id: _, ...template }: Template & { db_id?: number },
): TextTemplate {
  const profile = uid ? documents.get<UserProfile>('usersProfile', uid) : undefined;
  const user = {
    db_id: uid,
    name: uid ? (profile?.fullname ?? '') : PRODUCT,
    profile_image_url: profile?.profile_image_url ?? null,
  };
  return { ...template, db_id: code, user };
}

/** Replaces the agency's template with this code, or inserts it. */
export function storeTemplate(services: Pick<Services, 'db'>, database: string, template: Template): StoredTemplate {
  const records = textTemplates(services);
  const stored = records.byCode(database, template.code);
  return stored ? records.update(database, stored.db_id, template)! : records.insert(database, template);
}

/** The templates that the user may see, sorted by title. */
export function visibleTemplates(services: Keeping, call: Caller): Template[] {
  return all(services, call.database)
    .filter(({ code }) => hasProperties(call.agency.account_type) || !ofHomes.has(code))
    .filter(({ group_name, private: own, uid }) => maySeeGroup(call, group_name) && (!own || uid === call.user.uid))
    .sort((a, b) => a.title.localeCompare(b.title, 'pt-BR'));
}
