import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { foldAccents } from '#core/texts/fold-accents';
import type { Account } from '#local/identity/accounts';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { writeStartingLists } from '#local/settings/catalogues';
import { rulePresets } from './rule-presets.ts';
import { createUser } from './user-records.ts';

interface Signup {
  signup?: { email?: string; profile?: Partial<UserProfile>; password?: string; userAlreadyHasAccount?: boolean };
  initial_config?: { account_type?: string; [answer: string]: unknown };
}

const ACCOUNT_TYPES = ['independent_broker', 'owner_real_estate', 'estate_agent', 'management_own', 'saas'];

/** Opens the account of a new agency, for a new user or for one who has others. */
export function registerSignup(services: Services): void {
  const { api, accounts, documents, db } = services;

  api.public<Signup>('POST', '/signup', ({ body }) => {
    const { profile: own = {}, password = '', userAlreadyHasAccount, ...signup } = body.signup ?? {};
    const { account_type = '', ...answers } = body.initial_config ?? {};
    const email = (own.email ?? signup.email ?? '').trim().toLowerCase();
    if (!/^[^\s@]+@[^\s@]+$/.test(email) || !ACCOUNT_TYPES.includes(account_type)) refuse(400, 'Invalid request');
    return db.transaction(() => {
      const account = userAlreadyHasAccount ? signedIn(email, password) : created(email, password);
      const known = documents.get<UserProfile>('usersProfile', account.uid);
      const fullname = known?.fullname ?? ([own.firstname, own.lastname].filter(Boolean).join(' ') || refuse(400, 'Invalid request'));
      const database = freeDatabase(fullname);
      const agency: AgencyAccount = { database, name: fullname, account_type, active: true, admin: true };
      if (known) {
        documents.update('usersProfile', known.uid, { databases: [...known.databases, database], databases_config: [...known.databases_config, agency] });
        documents.set('rules', `${database}:${known.uid}`, rulePresets['administrator']!);
      } else {
        const profile = { ...own, uid: account.uid, email, fullname, database, databases: [database], databases_config: [agency] };
        createUser(services, profile, { [database]: rulePresets['administrator']! });
      }
      const { phones = [] } = known ?? own;
      const parameters: AgencyParameters = {
        database,
        namespace_administrator: account.uid,
        codes: [{ code_type: 'property', auto_generate: true }],
        real_estate_data: { email: [email], phone: phones, regional_settings: { language: 'pt-BR', currency: 'BRL', country: 'Brasil' } },
      };
      documents.set('parameters', database, parameters);
      documents.set('signups', database, { ...answers, account_type, at: new Date().toISOString() });
      writeStartingLists(services, database, account_type);
      return { uid: account.uid, database };
    });
  });

  /** The path is open to everybody, so a user who is known already proves it with the password. */
  const signedIn = (email: string, password: string): Account => accounts.signIn(email, password);

  const created = (email: string, password: string): Account => {
    if (password.length < 6) refuse(400, 'weak-password');
    return accounts.create(email, password);
  };

  const freeDatabase = (name: string): string => {
    const plain = foldAccents(name)
      .replace(/[^a-z0-9]+/g, '-')
      .replace(/^-+|-+$/g, '');
    const taken = (database: string): boolean => !!documents.get('parameters', database);
    for (let n = 1; ; n++) {
      const database = n === 1 ? plain || 'agencia' : `${plain || 'agencia'}-${n}`;
      if (!taken(database)) return database;
    }
  };
}
