/*
 * Keeps one settings document for each agency, under the agency's database name, and derives texts
 * such as its language and registration from it. Reads mostly go through `agencyParameters`, which
 * copes with a missing document. Clients' changes go through `save`, which swaps whole groups and
 * keeps a revision; handing over a user's work writes the document directly. The `/real-estate`
 * routes show one group of it together with cities and users, which are computed at each read and
 * taken off again before saving.
 */
import { isDeepStrictEqual } from 'node:util';
import type { AgencyParameters, SiteParameters } from '#core/agency/agency-parameters';
import type { RealEstate } from '#core/agency/real-estate';
import type { Day } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import { writeTaxNumber } from '#core/validation/tax-number';
import { storedPicture } from '#local/files/pictures';
import { partnerAgencies } from '#local/networks/acquaintance';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { keepRevision } from '#local/timeline/revisions';
import { registerHandOverStep } from '#local/users/hand-over';
import { accountIn, changeAccount } from '#local/users/user-records';
import { isOutdated, stamped } from '#site/stamp';
import { writtenDay } from './agency-day.ts';
import { neighborhoods } from './neighborhoods.ts';
import { type Say, sayIn } from './starting-words.ts';

/**
 * Without a stored document, callers get an object with just the database name, so each group may
 * be undefined. The stamp goes into a copy made by the spread.
 */
export function agencyParameters({ documents }: Pick<Services, 'documents'>, database: string): AgencyParameters {
  const parameters = documents.get<AgencyParameters>('parameters', database) ?? { database };
  const { site_params } = parameters;
  return site_params ? { ...parameters, site_params: stamped(site_params) } : parameters;
}

/** The language of the agency, such as "pt-BR". */
export function agencyLanguage(services: Pick<Services, 'documents'>, database: string): string {
  // An empty language falls back as well, because of `||`.
  return agencyParameters(services, database).real_estate_data?.regional_settings?.language || 'pt-BR';
}

/** How customers reach the agency: "(11) 3055-2100 · contato@serraazul.exemplo". */
export const reachOf = ({ phone, email }: Partial<RealEstate> = {}): string =>
  [phone?.[0]?.number, email?.[0]].filter(Boolean).join(' · ');

/** The agency's number for signatures, "CNPJ 12.345.678/0001-95"; empty if none was entered. */
export function registrationOf({ legal_information = [], company_type }: Partial<RealEstate> = {}): string {
  const papers = legal_information.filter(({ name, value }) => value && /^(CNPJ|CPF)$/.test(name));
  // Individuals show their CPF, others their CNPJ. If that paper is missing, the first one found
  // stands in: an individual who entered only a CNPJ gets "CNPJ …".
  const own = papers.find(({ name }) => name === (company_type === 'individual' ? 'CPF' : 'CNPJ')) ?? papers[0];
  return own ? `${own.name} ${writeTaxNumber(own.value)}` : '';
}

/** Translates the services' own texts into the agency's language. */
export const sayFor = (services: Pick<Services, 'documents'>, database: string): Say =>
  sayIn(agencyLanguage(services, database));

/** Updates the agency's name in its users' accounts. The side menu shows it from there. */
export function letAccountsFollow(services: Services, database: string, before: string | undefined): void {
  // Must run after the new name is saved, since it reads the name from the settings. The caller
  // has to pick up `before` ahead of saving.
  const name = agencyParameters(services, database).real_estate_data?.trade_mark;
  if (!name || name === before) return;
  for (const { data: profile } of services.documents.find<UserProfile>('usersProfile'))
    if (accountIn(profile, database)) changeAccount(services, profile, database, { name });
}

/** Writes days in the agency's language. */
export function daysFor(services: Pick<Services, 'documents'>, database: string): (day: Day) => string {
  // The language is read once, here. The returned function can write many days without reading the
  // settings again, but doesn't notice a later change of language.
  const language = agencyLanguage(services, database);
  return (day) => writtenDay(day, language);
}

/** Replaces the users whom the settings name. */
export function replaceUsers(
  { documents }: Pick<Services, 'documents'>,
  settings: AgencyParameters,
  replace: (uid: string) => string,
): AgencyParameters {
  // Works on a copy, because the hand-over compares the result with the original to see whether
  // anything changed.
  const after = structuredClone(settings);
  for (const group of [after.rental, after.contract, after.digital_real_estate]) {
    const uid = group?.user_default?.db_id;
    // `replace` returns the same uid for users who stay. Their group is skipped, so the name
    // stored there isn't touched.
    if (!uid || replace(uid) === uid) continue;
    const { fullname = '' } = documents.get<UserProfile>('usersProfile', replace(uid)) ?? {};
    group.user_default = { db_id: replace(uid), fullname };
  }
  const told = after.rental?.users_to_vacation_rental;
  // The new user may be on the list already. With "a" replaced by "b", ["a", "b"] becomes ["b"],
  // not ["b", "b"].
  if (told) after.rental!.users_to_vacation_rental = [...new Set(told.map(replace))];
  return after;
}

/** The groups of settings that clients can save. They can't change the agency's key or its owner. */
const GROUPS = [
  'real_estate_data',
  'codes',
  'rental',
  'invoice',
  'contract',
  'digital_real_estate',
  'site_params',
  'watermark',
  'block_duplicate_contacts',
  'save_calendar_when_send_whatsapp',
] as const satisfies (keyof AgencyParameters)[];

/** Unchanged settings keep their stamp, so that the history shows no change. */
function withNewStamp(sent: SiteParameters, stored: SiteParameters | undefined): SiteParameters {
  // The stored stamp is put in place of the sent one, so that only the settings themselves are
  // compared. When nothing was stored, the comparison fails and a new stamp is made.
  const same = { ...sent, stamp: stored?.stamp ?? '' };
  return isDeepStrictEqual(same, stored) ? same : { ...sent, stamp: crypto.randomUUID() };
}

export function registerParameters(services: Services): void {
  const { api, documents } = services;
  registerHandOverStep(services, 'settings', ({ database, from, to }) => {
    const settings = documents.get<AgencyParameters>('parameters', database);
    const after = settings && replaceUsers(services, settings, (uid) => (uid === from ? to : uid));
    // Nothing is written if the settings don't mention the user who leaves, or if the agency has
    // no settings document.
    if (after && !isDeepStrictEqual(after, settings)) documents.set('parameters', database, after);
    return 0;
  });
  /** Replaces only the given groups. */
  const save = (database: string, by: string, groups: AgencyParameters): void => {
    // Other keys in a request, such as `database` or `namespace_administrator`, get no further
    // than this. A group is replaced as a whole: sending `rental: { billing_days: 5 }` drops the
    // other fields of `rental`.
    const known = Object.fromEntries(GROUPS.filter((group) => group in groups).map((group) => [group, groups[group]]));
    // Read before the document is overwritten, as the revision needs both states.
    const before = agencyParameters(services, database);
    const after = { ...before, ...known };
    documents.set('parameters', database, after);
    keepRevision(services, database, { kind: 'parameters', id: database, before, after, by });
  };

  api.get('/parameters', {}, ({ database }) => ({
    // Without this group, nobody could set up online renting.
    digital_real_estate: {},
    ...agencyParameters(services, database),
  }));
  api.post<AgencyParameters>('/parameters', {}, ({ database, user, agency, rules, body }) => {
    // Users who may change the site's settings can save this group alone.
    const onlySite = Object.keys(body).every((group) => group === 'site_params');
    // A single further group in the body makes the request one for administrators.
    if (!agency.admin && !(onlySite && rules.site?.settings === 'read_write_delete')) refuse(403, 'notPermitted');
    const { site_params } = body;
    const stored = agencyParameters(services, database).site_params;
    // Has to come before saving: afterwards, the stored settings that the sent ones are checked
    // against would be gone.
    if (isOutdated(site_params, stored)) refuse(409, 'writtenMeanwhile');
    save(database, user.uid, { ...body, ...(site_params && { site_params: withNewStamp(site_params, stored) }) });
    return {};
  });

  // Unlike `agencyParameters`, this answers 404 for an agency without a settings document.
  const realEstate = (database: string): RealEstate => {
    const { real_estate_data } = documents.get<AgencyParameters>('parameters', database) ?? refuse(404, 'Not found');
    const places = neighborhoods(services).all(database, { active: true }, ['name']);
    const users = documents
      .find<UserProfile>('usersProfile')
      .map(({ data }) => data)
      .filter((profile) => profile.databases_config.some((account) => account.database === database && account.active))
      .map(({ uid, email, fullname, function: work = '', profile_image_url = '' }) => ({
        uid,
        email,
        fullname,
        function: work,
        profile_image_url,
      }));
    // The computed values stand after the spread, so they win over fields of the same name in the
    // stored group. Cities come in the order of their first active neighborhood by name, each
    // once.
    return { ...real_estate_data, database, cities: [...new Set(places.map((place) => place.city.name))], users };
  };
  api.get('/real-estate', {}, ({ database }) => realEstate(database));
  api.get('/real-estate/:database', {}, ({ user, database, params }) => {
    const asked = params['database']!;
    // Users with an active account in the other agency see all its data, as if they were working
    // there. Others need a partnership between the agencies, and then don't get the legal
    // information.
    if (accountIn(user, asked)?.active) return realEstate(asked);
    if (!partnerAgencies(services, database).includes(asked)) refuse(403, 'notPermitted');
    const { legal_information: _papers, ...shown } = realEstate(asked);
    return shown;
  });
  api.post<{ real_estate_data?: RealEstate }>('/real-estate', { admin: true }, ({ database, user, body }) => {
    // Clients tend to send back what they read. The three computed fields are split off here so
    // that they don't end up in the settings, where they would grow stale.
    const {
      database: _database,
      cities: _cities,
      users: _users,
      ...data
    } = body.real_estate_data ?? refuse(400, 'Invalid request');
    const before = agencyParameters(services, database).real_estate_data?.trade_mark;
    // The sent address stays unless `storedPicture` returns one to use instead.
    const logo = storedPicture(services, `agencies/${database}`, data.logotype_image_url);
    save(database, user.uid, { real_estate_data: { ...data, ...(logo && { logotype_image_url: logo }) } });
    letAccountsFollow(services, database, before);
    return { db_key: database };
  });
}
