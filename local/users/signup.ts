/*
 * Serves three public routes: one suggests a free nickname, one shows the data behind an
 * invitation, and one completes a sign-up. A sign-up with a token goes to `acceptInvitation`,
 * which fills in a profile that exists already. Without a token `openAgency` signs in or creates
 * the account, finds a free database name, writes the founder's profile and rules, and then the
 * agency's parameters and starting records. Both paths can refuse after their first writes, so
 * they share one transaction.
 */
import { countryName } from '#core/places/country';
import type { AgencyAccount, PhoneEntry, UserProfile } from '#core/user/user-profile';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { foldAccents } from '#core/texts/fold-accents';
import { writeStartingPipelines } from '#local/deals/pipelines/starting-pipelines';
import { startingTerms, writeStartingFinances } from '#local/financial/starting-finances';
import { prefersEnglish } from '#local/identity/accept-language';
import type { Account } from '#local/identity/accounts';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { writeStartingLists } from '#local/settings/catalogues';
import { sayIn } from '#local/settings/starting-words';
import { freeAddress, isAddressTaken, restoreAddress } from './addresses.ts';
import { rulePresets } from './rule-presets.ts';
import { createUser, nicknameTaken, usualNickname } from './user-records.ts';

interface Signup {
  signup?: {
    email?: string;
    profile?: Partial<UserProfile>;
    password?: string;
    userAlreadyHasAccount?: boolean;
    token?: string;
  };
  initial_config?: { account_type?: string; [answer: string]: unknown };
}

interface OpenedAccount {
  uid: string;
  database: string;
}

interface Region {
  language: string;
  currency: string;
  country: string;
}

const ACCOUNT_TYPES = ['independent_broker', 'owner_real_estate', 'estate_agent', 'management_own', 'saas'];
/**
 * Codes are compared in lower case with the result of `countryOf`. "pt" is in both lists, so a
 * Portuguese phone gives the language pt-BR and the currency EUR.
 */
const PORTUGUESE = 'br pt ao mz cv gw st tl'.split(' ');
const EURO = 'at be bg hr cy ee fi fr de gr ie it lv lt lu mt nl pt sk si es'.split(' ');
/** Fields that invited users fill in themselves. The agency has set the others. */
const OWN_FIELDS = ['firstname', 'lastname', 'nickname', 'phones', 'gender'] as const;

/** Opens new agencies, for new or known users, and accepts invitations. */
export function registerSignup(services: Services): void {
  const { api, db } = services;
  // An empty nickname never counts as taken and comes back empty.
  api.public('GET', '/signup/nickname', ({ query }) => ({ free: freeNickname(services, query['nickname'] ?? '') }));
  api.public('GET', '/signup/invitation', ({ query }) => showInvitation(services, query['token'] ?? ''));
  api.public<Signup>('POST', '/signup', ({ body, request }) =>
    db.transaction(() =>
      body.signup?.token
        ? acceptInvitation(services, body.signup)
        : openAgency(services, body, request.headers['accept-language']),
    ),
  );
}

/** Refuses if the person has begun in another agency since the invitation. */
function invitedUser(services: Services, token: string): UserProfile {
  // Showing and accepting an invitation both start here, so they refuse alike: 404 for an account
  // without a profile, 410 for an address in use elsewhere.
  const { uid } = services.accounts.resetOwner(token);
  const profile = services.documents.get<UserProfile>('usersProfile', uid) ?? refuse(404, 'user_not_found');
  return isAddressTaken(services, profile.email, uid) ? refuse(410, 'resetExpired') : profile;
}

function showInvitation(services: Services, token: string): { email: string; profile: Partial<UserProfile> } {
  const known = invitedUser(services, token);
  const { uid, email, firstname, lastname, phones } = known;
  // The nickname that came with the invitation was generated, so suggest a better one.
  const name = foldAccents([firstname, lastname].filter(Boolean).join('.')) || email.split('@')[0]!;
  // A nickname equal to the first eight characters of the uid counts as not chosen. "Ana Maria"
  // and "Reis" then give "ana.maria.reis", or "ana.maria.reis2" if that is taken.
  const nickname =
    known.nickname === usualNickname(uid) ? freeNickname(services, name.replace(/\s+/g, '.')) : known.nickname;
  return { email, profile: { firstname, lastname, nickname, phones } };
}

/** Lets an invited user set a password and fill in the profile. The invitation's code allows this. */
function acceptInvitation(
  services: Services,
  { token = '', password = '', profile: own = {} }: NonNullable<Signup['signup']>,
): OpenedAccount {
  const { accounts, documents } = services;
  const invited = invitedUser(services, token);
  const { uid, database } = invited;
  // Another agency may have invited the same person since.
  restoreAddress(services, invited, 'resetExpired');
  // The password is set before the nickname is checked, so a 409 on the next line relies on the
  // surrounding transaction to undo it.
  accounts.resetPassword(token, password);
  // Passing the uid lets invited users keep the nickname they already have.
  if (nicknameTaken(services, own.nickname, uid)) refuse(409, 'nicknameTaken');
  // Takes only the filled fields of `OWN_FIELDS`. A body with firstname "Lia", an empty nickname
  // and its own `databases` comes down to the firstname, and the stored nickname stays.
  const given = Object.fromEntries(OWN_FIELDS.flatMap((field) => (own[field] ? [[field, own[field]]] : [])));
  // Leaving the status "pending" is what makes `staffOf` count the user as staff.
  documents.update('usersProfile', uid, {
    ...given,
    ...(nameOf(own) && { fullname: nameOf(own) }),
    status: 'offline',
    last_version: presentVersion(services),
  });
  return { uid, database };
}

function openAgency(
  services: Services,
  { signup = {}, initial_config = {} }: Signup,
  acceptLanguage?: string,
): OpenedAccount {
  const { documents } = services;
  const { profile: own = {}, password = '', userAlreadyHasAccount } = signup;
  const { account_type = '', ...answers } = initial_config;
  // The profile's address wins over the outer one, and an empty string there doesn't fall back.
  // Lower case makes "Vera@…" and "vera@…" the same account.
  const email = (own.email ?? signup.email ?? '').trim().toLowerCase();
  if (!/^[^\s@]+@[^\s@]+$/.test(email) || !ACCOUNT_TYPES.includes(account_type)) refuse(400, 'Invalid request');
  // The route is public, so known users prove who they are with their password.
  const { uid } = userAlreadyHasAccount
    ? services.accounts.signIn(email, password)
    : createAccount(services, email, password);
  // Whether a user is known depends on the stored profile, not on the flag in the request. Known
  // users keep their stored name and phones, whatever the form says. New ones need at least one
  // name.
  const known = documents.get<UserProfile>('usersProfile', uid);
  const fullname = known?.fullname ?? (nameOf(own) || refuse(400, 'Invalid request'));
  const database = freeDatabase(services, fullname);
  const { phones = [] } = known ?? own;
  const region = regionOf(phones);
  // Everybody in the agency reads these lists, whatever the language of the founder's browser.
  const say = sayIn(region.language);
  // The founder's own language follows the browser and may differ from the agency's: an English
  // browser with a Brazilian phone gives en-US here and pt-BR in `region`.
  const ownLanguage = prefersEnglish(acceptLanguage) ? 'en-US' : 'pt-BR';
  const agency: AgencyAccount = {
    database,
    name: fullname,
    account_type,
    active: true,
    admin: true,
    regional_settings: { language: ownLanguage, local: ownLanguage },
  };
  // For a new founder, uid, email and fullname come after the sent profile, so the request can't
  // replace them.
  if (known) addAgency(services, known, agency);
  else createFounder(services, { ...own, uid, email, fullname }, agency);
  const parameters: AgencyParameters = {
    database,
    namespace_administrator: uid,
    codes: [{ code_type: 'property', auto_generate: true }],
    real_estate_data: {
      trade_mark: fullname,
      email: [email],
      phone: phones,
      regional_settings: region,
    },
    ...startingTerms(account_type, say, { db_id: uid, fullname }),
  };
  // From here on `freeDatabase` sees the name as taken, because it looks for this document.
  documents.set('parameters', database, parameters);
  documents.set('signups', database, { ...answers, account_type, at: new Date().toISOString() });
  writeStartingLists(services, database, account_type, say);
  writeStartingPipelines(services, database, account_type, say);
  writeStartingFinances(services, database, account_type, say);
  return { uid, database };
}

function createAccount(services: Services, email: string, password: string): Account {
  if (password.length < 6) refuse(400, 'weakPassword');
  // Must run before the account is created. An address whose earlier user works in no agency can
  // be used again, under a new uid. Otherwise the sign-up ends here.
  freeAddress(services, email, 'accountExists');
  return services.accounts.create(email, password);
}

function addAgency({ documents }: Services, known: UserProfile, agency: AgencyAccount): void {
  // The two lists describe the same agencies, so they grow together. `accountIn` searches only
  // `databases_config`.
  documents.update('usersProfile', known.uid, {
    databases: [...known.databases, agency.database],
    databases_config: [...known.databases_config, agency],
  });
  documents.set('rules', `${agency.database}:${known.uid}`, rulePresets['administrator']!);
}

function createFounder(
  services: Services,
  own: Partial<UserProfile> & Pick<UserProfile, 'uid' | 'email' | 'fullname'>,
  agency: AgencyAccount,
): void {
  if (nicknameTaken(services, own.nickname)) refuse(409, 'nicknameTaken');
  const { database } = agency;
  const last_version = presentVersion(services);
  // The agency's fields come after the sent ones, so founders can't enter themselves in other
  // agencies.
  const profile = { ...own, database, databases: [database], databases_config: [agency], last_version };
  createUser(services, profile, { [database]: rulePresets['administrator']! });
}

/** Stored in new profiles, so that new users aren't shown the news of earlier versions. */
const presentVersion = ({ documents }: Services): string =>
  documents.get<{ version: string }>('_config', 'lastVersion')!.version;

const freeNickname = (services: Services, wanted: string): string =>
  firstFree(wanted, (nickname) => nicknameTaken(services, nickname), '');

function freeDatabase({ documents }: Services, name: string): string {
  // "Vera Lúcia" becomes "vera-lucia". A name without any usable letter or digit becomes
  // "agencia". The result never contains a colon, which separates database and uid in the keys of
  // the rules.
  const plain = foldAccents(name)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-+|-+$/g, '');
  return firstFree(plain || 'agencia', (database) => !!documents.get('parameters', database), '-');
}

/** The name, followed by a number if it is taken. */
function firstFree(name: string, isTaken: (name: string) => boolean, separator: string): string {
  let free = name;
  // Each try starts from the original name, so "ana" leads to "ana2" and "ana3", not "ana23".
  for (let n = 2; isTaken(free); n++) free = `${name}${separator}${n}`;
  return free;
}

function nameOf({ firstname, lastname }: Partial<UserProfile>): string {
  // Blank parts drop out without leaving a space. If both are blank the result is empty, which
  // callers treat as no name.
  return [firstname, lastname]
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(' ');
}

/**
 * Only the first phone counts. Without one, or without its country code, Brazil is assumed.
 */
const countryOf = ([phone]: readonly PhoneEntry[]): string => phone?.alpha2Code || 'br';

/**
 * Follows the country of the founder's phone, because customers get the agency's letters in this language. The agency
 * can change it in its data.
 */
function regionOf(phones: readonly PhoneEntry[]): Region {
  const country = countryOf(phones);
  // Angola gets pt-BR with USD, Germany en-US with EUR, and Brazil pt-BR with BRL.
  return {
    language: PORTUGUESE.includes(country) ? 'pt-BR' : 'en-US',
    currency: country === 'br' ? 'BRL' : EURO.includes(country) ? 'EUR' : 'USD',
    country: countryName(country),
  };
}
