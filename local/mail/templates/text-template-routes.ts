/*
 * Registers the REST routes that list, search, create, change, delete, restore and fill in text
 * templates. Routes that take an id first look it up among the templates the caller may see, so
 * visibility is decided before anything is changed or filled in. Changes then go to the store and
 * are followed by a revision with the states before and after. Since the product's defaults are
 * merged in on reading, a changed default is a stored record with the same code, and restoring it
 * means removing that record.
 */
import { wordsOf } from '#core/markup/words-of';
import { foldAccents } from '#core/texts/fold-accents';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { keepRevision } from '#local/timeline/revisions';
import {
  isPlainGroup,
  type TextTemplate,
  type TextTemplateGroup,
  type TextTemplateGroupLists,
  textTemplateGroups,
  type TextTemplateListReply,
  type TextTemplateSearchReply,
  type TextTemplateTransformLink,
} from '#mail/text-template';
import { fieldsFor, fillText, valuesFor } from './template-fields.ts';
import { fillingOf } from './template-values.ts';
import {
  maySeeGroup,
  shownTemplate,
  storeTemplate,
  type Template,
  textTemplate,
  textTemplates,
  visibleTemplates,
} from './text-templates.ts';

interface SentTemplate {
  text_template?: Partial<TextTemplate>;
}
interface SentLink {
  transform_link?: TextTemplateTransformLink;
}

export function registerTextTemplates(services: Services): void {
  const { api } = services;
  api.get('/text-templates', {}, (call) => listTemplates(services, call));
  api.get('/text-templates/search', {}, (call) => searchTemplates(services, call));
  api.post<SentTemplate>('/text-templates', {}, (call) => createTemplate(services, call));
  api.get('/text-template/:id', {}, (call) => shownTemplate(services, found(services, call)));
  api.post<SentTemplate>('/text-template/:id', {}, (call) => changeTemplate(services, call));
  api.delete('/text-template/:id', {}, (call) => deleteTemplate(services, call));
  api.post('/text-template/:id/restore', {}, (call) => restoreDefault(services, call));
  api.post<SentLink>('/text-template/:id/transformed', {}, (call) => fillTemplate(services, call));
  api.get('/text-template-fields', {}, ({ query }) => fieldsFor(groupOf(query['group'])));
}

/**
 * Looks only among visible templates, so another user's private text and a text of a closed group
 * answer 404, just like an unknown id. `refuse` ends the request, so callers can rely on getting a
 * template.
 */
const found = (services: Services, call: Call): Template =>
  visibleTemplates(services, call).find(({ code }) => code === call.params['id']) ?? refuse(404, 'templateNotFound');

/**
 * Returns the listed group that equals the input, which narrows an unknown query or body value to
 * the type. A missing name is refused with 400 too.
 */
const groupOf = (name: unknown): TextTemplateGroup =>
  textTemplateGroups.find((group) => group === name) ?? refuse(400, 'Invalid group');

/** Groups are small, so there is only one page. Clients have a single cursor for all groups and searches. */
function listTemplates(services: Services, call: Call): TextTemplateListReply {
  const asked = groupOf(call.query['group']);
  const templates = visibleTemplates(services, call);
  const listsOf = (group: TextTemplateGroup): TextTemplateGroupLists => {
    // The product's templates have an empty uid and count as the user's own, so `shared_templates`
    // holds just those of other users.
    const own = ({ uid }: Template): boolean => !uid || uid === call.user.uid;
    const inGroup = templates.filter((template) => template.group_name === group);
    const show = (some: Template[]): TextTemplate[] => some.map((template) => shownTemplate(services, template));
    return {
      templates: show(inGroup.filter(own)),
      shared_templates: show(inGroup.filter((template) => !own(template))),
    };
  };
  // The requested group is in the reply even if the user may not see it. Its lists are then empty,
  // because `visibleTemplates` has already dropped its templates.
  const groups = textTemplateGroups.filter((group) => group === asked || maySeeGroup(call, group));
  return { cursor: '', text_templates: Object.fromEntries(groups.map((group) => [group, listsOf(group)])) };
}

function searchTemplates(services: Services, call: Call): TextTemplateSearchReply {
  // An empty search gives no words, and `every` on an empty list is true, so all visible templates
  // are returned. Otherwise each word must occur somewhere in the title or body, in any order and
  // also inside longer words.
  const words = foldAccents(call.query['search_text'] ?? '')
    .split(/\s+/)
    .filter(Boolean);
  const fits = ({ title, body }: Template): boolean => {
    const text = foldAccents(`${title} ${wordsOf(body)}`);
    return words.every((word) => text.includes(word));
  };
  return {
    cursor: '',
    text_templates: visibleTemplates(services, call)
      .filter(fits)
      .map((template) => shownTemplate(services, template)),
  };
}

/**
 * The group is chosen here once: `contentOf` leaves it out, so a later change can't move the
 * template to another group.
 */
function createTemplate(services: Services, call: Call<SentTemplate>): object {
  const group_name = groupOf(call.body.text_template?.group_name);
  if (!maySeeGroup(call, group_name)) refuse(403, 'notPermitted');
  const after = textTemplates(services).insert(call.database, { ...contentOf(call, call.user.uid), group_name });
  keep(services, call, undefined, after);
  return { db_id: after.code };
}

function changeTemplate(services: Services, call: Call<SentTemplate>): object {
  const before = found(services, call);
  // Spreading `before` first keeps the code, the group and `template_default_id`. The first change
  // of a default inserts a record with the default's code, which from then on takes its place.
  const after = storeTemplate(services, call.database, { ...before, ...contentOf(call, before.uid) });
  keep(services, call, before, after);
  return { db_id: before.code };
}

function deleteTemplate(services: Services, call: Call): object {
  const before = found(services, call);
  // Templates with a default can only be restored. Removing the stored record would just bring the
  // default back.
  if (before.template_default_id) refuse(403, 'notPermitted');
  remove(services, call, before);
  keep(services, call, before, undefined);
  return {};
}

function restoreDefault(services: Services, call: Call): object {
  const before = found(services, call);
  if (!before.template_default_id) refuse(400, 'text_template_restore_error');
  remove(services, call, before);
  // Must run after `remove`: while the agency's record is stored, the lookup by code returns that
  // record instead of the product's default.
  keep(services, call, before, textTemplate(services, call.database, before.code));
  return {};
}

/** Returns the template with its fields filled in from the linked records. */
function fillTemplate(services: Services, call: Call<SentLink>): TextTemplate {
  const template = shownTemplate(services, found(services, call));
  const { title, body, group_name, locale } = template;
  // A template without its own locale is filled in the agency's language.
  const language = locale || agencyLanguage(services, call.database);
  const values = valuesFor(group_name, fillingOf(services, call, call.body.transform_link ?? {}, language));
  return {
    ...template,
    title: fillText(title, values, false),
    body: fillText(body, values, !isPlainGroup(group_name)),
  };
}

/** The fields that a user can change. The template's owner changes only if the user takes it over. */
function contentOf({ user, body }: Call<SentTemplate>, owner: string): Omit<Template, 'code' | 'group_name'> {
  // Missing fields become empty strings, so a body without a template is refused as incomplete.
  // The title is stored trimmed, the body as sent.
  const { title = '', body: text = '', locale = '', private: own, send_email, user: chosen } = body.text_template ?? {};
  if (!title.trim() || !text.trim()) refuse(400, 'templateIncomplete');
  // If user B edits A's shared text and sends A or nobody as its user, A stays the owner and
  // `private` becomes false, whatever was sent. Only when B sends their own uid does the text
  // become theirs, and then it can be private.
  const uid = chosen?.db_id === user.uid ? user.uid : owner;
  return {
    title: title.trim(),
    body: text,
    locale,
    uid,
    private: own === true && uid === user.uid,
    send_email: send_email === true,
  };
}

/**
 * Finds the record by its code, because a `Template` doesn't carry the record's numeric id in its
 * type. A default that the agency never changed has no record, so the id falls back to 0.
 */
function remove(services: Services, { database }: Call, { code }: Template): void {
  const records = textTemplates(services);
  records.remove(database, records.byCode(database, code)?.db_id ?? 0);
}

/**
 * At least one of the two states must be given, since the revision's id is taken from it. Creating
 * passes no `before`, deleting no `after`.
 */
function keep(services: Services, call: Call, before: Template | undefined, after: Template | undefined): void {
  const id = (after ?? before)!.code;
  keepRevision(services, call.database, { kind: 'text_template', id, before, after, by: call.user.uid });
}
