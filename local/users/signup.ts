import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { foldAccents } from '#core/texts/fold-accents';
import { writeStartingPipelines } from '#local/deals/pipelines/starting-pipelines';
import { startingTerms, writeStartingFinances } from '#local/financial/starting-finances';
import type { Account } from '#local/identity/accounts';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { writeStartingLists } from '#local/settings/catalogues';
import { sayIn } from '#local/settings/starting-words';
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
  initial_config?: { account_type?: string; regional_settings?: Partial<Region>; [answer: string]: unknown };
}

interface Region {
  language: string;
  currency: string;
  country: string;
}

const ACCOUNT_TYPES = ['independent_broker', 'owner_real_estate', 'estate_agent', 'management_own', 'saas'];
const LANGUAGES = ['pt-BR', 'en-US'];
const CURRENCIES = ['BRL', 'USD', 'EUR'];
/** Fields that invited users fill in themselves. The agency has set the others. */
const OWN_FIELDS = ['firstname', 'lastname', 'nickname', 'phones', 'gender'] as const;

/** Opens the account of a new agency, for a new user or for one who has others, and takes in invited users. */
export function registerSignup(services: Services): void {
  const { api, accounts, documents, db } = services;

  const freeNickname = (wanted: string): string =>
    firstFree(wanted, (nickname) => nicknameTaken(services, nickname), '');

  api.public('GET', '/signup/nickname', ({ query }) => {
    return { free: freeNickname(query['nickname'] ?? '') };
  });

  api.public('GET', '/signup/invitation', ({ query }) => {
    const { uid, email } = accounts.resetOwner(query['token'] ?? '');
    const { firstname, lastname, nickname, phones } = documents.get<Partial<UserProfile>>('usersProfile', uid) ?? {};
    // The nickname that came with the invitation was generated, so suggest a better one.
    const name = foldAccents([firstname, lastname].filter(Boolean).join('.')) || email.split('@')[0]!;
    const chosen = nickname === usualNickname(uid) ? freeNickname(name.replace(/\s+/g, '.')) : nickname;
    return { email, profile: { firstname, lastname, nickname: chosen, phones } };
  });

  api.public<Signup>('POST', '/signup', ({ body }) => {
    const { profile: own = {}, password = '', userAlreadyHasAccount, token, ...signup } = body.signup ?? {};
    if (token) return db.transaction(() => accept(token, password, own));
    const { account_type = '', regional_settings, ...answers } = body.initial_config ?? {};
    const email = (own.email ?? signup.email ?? '').trim().toLowerCase();
    if (!/^[^\s@]+@[^\s@]+$/.test(email) || !ACCOUNT_TYPES.includes(account_type)) refuse(400, 'Invalid request');
    return db.transaction(() => {
      const account = userAlreadyHasAccount ? signedIn(email, password) : created(email, password);
      const known = documents.get<UserProfile>('usersProfile', account.uid);
      const fullname = known?.fullname ?? (nameOf(own) || refuse(400, 'Invalid request'));
      const database = freeDatabase(fullname);
      const region = regionOf(regional_settings);
      const say = sayIn(region.language);
      const agency: AgencyAccount = {
        database,
        name: fullname,
        account_type,
        active: true,
        admin: true,
        regional_settings: { language: region.language, local: region.language },
      };
      if (known) {
        documents.update('usersProfile', known.uid, {
          databases: [...known.databases, database],
          databases_config: [...known.databases_config, agency],
        });
        documents.set('rules', `${database}:${known.uid}`, rulePresets['administrator']!);
      } else {
        if (nicknameTaken(services, own.nickname)) refuse(409, 'nicknameTaken');
        const profile = {
          ...own,
          uid: account.uid,
          email,
          fullname,
          database,
          databases: [database],
          databases_config: [agency],
          last_version: seenVersion(),
        };
        createUser(services, profile, { [database]: rulePresets['administrator']! });
      }
      const { phones = [] } = known ?? own;
      const parameters: AgencyParameters = {
        database,
        namespace_administrator: account.uid,
        codes: [{ code_type: 'property', auto_generate: true }],
        real_estate_data: { trade_mark: agency.name, email: [email], phone: phones, regional_settings: region },
        ...startingTerms(account_type, say, { db_id: account.uid, fullname }),
      };
      documents.set('parameters', database, parameters);
      documents.set('signups', database, { ...answers, account_type, at: new Date().toISOString() });
      writeStartingLists(services, database, account_type, say);
      writeStartingPipelines(services, database, account_type, say);
      writeStartingFinances(services, database, account_type, say);
      return { uid: account.uid, database };
    });
  });

  /** New users aren't shown the news of earlier versions. */
  const seenVersion = (): string => documents.get<{ version: string }>('_config', 'lastVersion')!.version;

  /** Accepts an invitation. Its code allows the user to set a password. */
  const accept = (token: string, password: string, own: Partial<UserProfile>): { uid: string; database: string } => {
    const { uid } = accounts.resetPassword(token, password);
    const { database } = documents.get<UserProfile>('usersProfile', uid) ?? refuse(404, 'user_not_found');
    if (nicknameTaken(services, own.nickname, uid)) refuse(409, 'nicknameTaken');
    const given = Object.fromEntries(OWN_FIELDS.flatMap((field) => (own[field] ? [[field, own[field]]] : [])));
    documents.update('usersProfile', uid, {
      ...given,
      ...(nameOf(own) && { fullname: nameOf(own) }),
      status: 'offline',
      last_version: seenVersion(),
    });
    return { uid, database };
  };

  /** The route is public, so known users prove who they are with their password. */
  const signedIn = (email: string, password: string): Account => accounts.signIn(email, password);

  const created = (email: string, password: string): Account => {
    if (password.length < 6) refuse(400, 'weakPassword');
    return accounts.create(email, password);
  };

  const freeDatabase = (name: string): string => {
    const plain = foldAccents(name)
      .replace(/[^a-z0-9]+/g, '-')
      .replace(/^-+|-+$/g, '');
    return firstFree(plain || 'agencia', (database) => !!documents.get('parameters', database), '-');
  };
}

/** The name, followed by a number if it is taken. */
function firstFree(name: string, isTaken: (name: string) => boolean, separator: string): string {
  let free = name;
  for (let n = 2; isTaken(free); n++) free = `${name}${separator}${n}`;
  return free;
}

function nameOf({ firstname, lastname }: Partial<UserProfile>): string {
  return [firstname, lastname]
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(' ');
}

function regionOf({ language = '', currency = '', country }: Partial<Region> = {}): Region {
  return {
    language: LANGUAGES.includes(language) ? language : 'pt-BR',
    currency: CURRENCIES.includes(currency) ? currency : 'BRL',
    country: country || 'Brasil',
  };
}
