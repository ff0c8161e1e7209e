import { foldAccents } from '#core/texts/fold-accents';
import type { UserProfile } from '#core/user/user-profile';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows, type RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { keepRevision } from '#local/timeline/revisions';
import {
  isPlainGroup,
  NOT_FOR_SAAS,
  PRODUCT,
  type TextTemplate,
  type TextTemplateGroup,
  type TextTemplateGroupLists,
  textTemplateGroups,
  type TextTemplateListReply,
  type TextTemplateSearchReply,
  type TextTemplateTransformLink,
} from '#mail/text-template';
import { bareFields } from './bare-fields.ts';
import { type DefaultTemplate, defaultTemplates } from './default-templates.ts';
import { englishTemplates } from './english-templates.ts';
import { hasProperties } from '#core/agency/has-properties';
import { wordsOf } from '#core/markup/words-of';
import { fieldsFor, fillText, valuesFor } from './template-fields.ts';
import { fillingOf } from './template-values.ts';

/** Clients get the code as `db_id`. Templates of the product keep the code of their default. */
export interface StoredTemplate extends Stored, Omit<TextTemplate, 'db_id' | 'user'> {
  /** The owner's uid; empty for the product's templates. */
  uid: string;
}
type Template = Omit<StoredTemplate, 'db_id'>;
type Keeping = Pick<Services, 'db' | 'documents'>;
type Caller = Pick<Call, 'database' | 'user' | 'agency' | 'rules' | 'level' | 'params'>;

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

function maySeeGroup({ agency, level }: Caller, group: TextTemplateGroup): boolean {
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

export function registerTextTemplates(services: Services): void {
  const { api } = services;
  const records = textTemplates(services);

  const visible = (call: Caller): Template[] =>
    all(services, call.database)
      .filter(({ code }) => hasProperties(call.agency.account_type) || !ofHomes.has(code))
      .filter(
        (template) => maySeeGroup(call, template.group_name) && (!template.private || template.uid === call.user.uid),
      )
      .sort((a, b) => a.title.localeCompare(b.title, 'pt-BR'));
  const found = (call: Caller): Template =>
    visible(call).find(({ code }) => code === call.params['id']) ?? refuse(404, 'templateNotFound');
  const groupOf = (name: unknown): TextTemplateGroup =>
    textTemplateGroups.find((group) => group === name) ?? refuse(400, 'Invalid group');

  // Groups are small, so there is only one page. Clients have a single cursor for all groups and searches.
  api.get('/text-templates', {}, (call): TextTemplateListReply => {
    const asked = groupOf(call.query['group']);
    const templates = visible(call);
    const listsOf = (group: TextTemplateGroup): TextTemplateGroupLists => {
      const own = ({ uid }: Template): boolean => !uid || uid === call.user.uid;
      const inGroup = templates.filter((template) => template.group_name === group);
      const show = (some: Template[]): TextTemplate[] => some.map((template) => shownTemplate(services, template));
      return {
        templates: show(inGroup.filter(own)),
        shared_templates: show(inGroup.filter((template) => !own(template))),
      };
    };
    const groups = textTemplateGroups.filter((group) => group === asked || maySeeGroup(call, group));
    return { cursor: '', text_templates: Object.fromEntries(groups.map((group) => [group, listsOf(group)])) };
  });
  api.get('/text-templates/search', {}, (call): TextTemplateSearchReply => {
    const words = foldAccents(call.query['search_text'] ?? '')
      .split(/\s+/)
      .filter(Boolean);
    const fits = ({ title, body }: Template): boolean => {
      const text = foldAccents(`${title} ${wordsOf(body)}`);
      return words.every((word) => text.includes(word));
    };
    return {
      cursor: '',
      text_templates: visible(call)
        .filter(fits)
        .map((template) => shownTemplate(services, template)),
    };
  });
  api.get('/text-template-fields', {}, ({ query }) => fieldsFor(groupOf(query['group'])));
  api.post<{ fields?: string[]; transform_link?: TextTemplateTransformLink }>(
    '/text-template-fields/bare',
    {},
    (call) => bareFields(services, call, call.body.fields ?? [], call.body.transform_link ?? {}),
  );

  api.get('/text-template/:id', {}, (call) => shownTemplate(services, found(call)));
  api.post<{ transform_link?: TextTemplateTransformLink }>('/text-template/:id/transformed', {}, (call) => {
    const template = shownTemplate(services, found(call));
    const { title, body, group_name, locale } = template;
    const language = locale || agencyLanguage(services, call.database);
    const values = valuesFor(group_name, fillingOf(services, call, call.body.transform_link ?? {}, language).values);
    return {
      ...template,
      title: fillText(title, values, false),
      body: fillText(body, values, !isPlainGroup(group_name)),
    };
  });

  const keep = ({ database, user }: Caller, before: Template | undefined, after: Template | undefined): void =>
    keepRevision(services, database, {
      kind: 'text_template',
      id: (after ?? before)!.code,
      before,
      after,
      by: user.uid,
    });

  /** The fields that a user can change. The template's owner changes only if the user takes it over. */
  const contentOf = (
    { user, body }: Call<{ text_template?: Partial<TextTemplate> }>,
    owner: string,
  ): Omit<Template, 'code' | 'group_name'> => {
    const {
      title = '',
      body: text = '',
      locale = '',
      private: own,
      send_email,
      user: chosen,
    } = body.text_template ?? {};
    if (!title.trim() || !text.trim()) refuse(400, 'templateIncomplete');
    const uid = chosen?.db_id === user.uid ? user.uid : owner;
    return {
      title: title.trim(),
      body: text,
      locale,
      uid,
      private: own === true && uid === user.uid,
      send_email: send_email === true,
    };
  };
  api.post<{ text_template?: Partial<TextTemplate> }>('/text-templates', {}, (call) => {
    const group_name = groupOf(call.body.text_template?.group_name);
    if (!maySeeGroup(call, group_name)) refuse(403, 'notPermitted');
    const after = records.insert(call.database, { ...contentOf(call, call.user.uid), group_name });
    keep(call, undefined, after);
    return { db_id: after.code };
  });
  api.post<{ text_template?: Partial<TextTemplate> }>('/text-template/:id', {}, (call) => {
    const before = found(call);
    keep(call, before, storeTemplate(services, call.database, { ...before, ...contentOf(call, before.uid) }));
    return { db_id: before.code };
  });
  const remove = (database: string, code: string): void =>
    void records.remove(database, records.byCode(database, code)?.db_id ?? 0);
  api.post('/text-template/:id/restore', {}, (call) => {
    const before = found(call);
    if (!before.template_default_id) refuse(400, 'text_template_restore_error');
    remove(call.database, before.code);
    keep(call, before, textTemplate(services, call.database, before.code));
    return {};
  });
  api.delete('/text-template/:id', {}, (call) => {
    const before = found(call);
    if (before.template_default_id) refuse(403, 'notPermitted');
    remove(call.database, before.code);
    keep(call, before, undefined);
    return {};
  });
}
