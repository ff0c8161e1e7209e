/*
 * Builds the profiles and permission rules of the demo users from a short table of roles per
 * agency database. `person` turns each row into a profile plus one set of rules per database, and
 * takes the agencies' names and account types from `demoAgencies`. The uids given here are the
 * ones the demo stories use for managers and brokers, so both have to change together.
 */
import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import { rulePresets } from '#local/users/rule-presets';
import { demoAgencies } from './agencies.ts';

interface DemoPerson {
  profile: UserProfile;
  rules: Record<string, UserRules>;
}

type Role = 'administrator' | 'manager' | 'broker' | 'rentals' | 'financial' | 'inactive' | 'guest';

/**
 * Taken by position, so reordering the agencies moves these users to other databases.
 */
const [first, second, third] = demoAgencies;

function person(
  uid: string,
  firstname: string,
  lastname: string,
  work: string,
  gender: 'male' | 'female',
  phone: string,
  roles: Record<string, Role>,
): DemoPerson {
  // Follows the order of `demoAgencies`, not of `roles`, and drops a role for an unknown database
  // without an error. An inactive user still gets an entry, with `active` false.
  const databases_config: AgencyAccount[] = demoAgencies
    .filter(({ database }) => roles[database])
    .map(({ database, name, account_type }) => ({
      database,
      name,
      account_type,
      active: roles[database] !== 'inactive',
      admin: roles[database] === 'administrator',
      ...(roles[database] === 'guest' && { temp_access: true }),
    }));
  // The first one becomes `profile.database`, so each person needs at least one role in a known
  // agency.
  const databases = databases_config.map((agency) => agency.database);
  // The email uses the uid up to its first hyphen (`ana-martins` gives `ana`), so that part must
  // be unique. A guest gets the manager's rules, and a role without a preset gets the broker's.
  return {
    profile: {
      uid,
      email: `${uid.split('-')[0]}@kavori.local`,
      fullname: `${firstname} ${lastname}`,
      firstname,
      lastname,
      nickname: uid.replace('-', '.'),
      function: work,
      gender,
      phones: [{ country_code: '+55', number: phone, type: 'cellphone', alpha2Code: 'br' }],
      database: databases[0]!,
      databases,
      databases_config,
    },
    rules: Object.fromEntries(
      databases.map((database) => [
        database,
        rulePresets[roles[database] === 'guest' ? 'manager' : roles[database]!] ?? rulePresets['broker']!,
      ]),
    ),
  };
}

const { database: agency } = first!;

/** The users of the demo agencies. The start prints the sign-ins of the first three. */
export const demoPeople: readonly DemoPerson[] = [
  person('ana-martins', 'Ana', 'Martins', 'Diretora', 'female', '(11) 98114-2050', {
    [agency]: 'administrator',
    [second!.database]: 'administrator',
  }),
  person('bruno-nakamura', 'Bruno', 'Nakamura', 'Corretor', 'male', '(11) 97330-1184', { [agency]: 'broker' }),
  person('carla-siqueira', 'Carla', 'Siqueira', 'Corretora', 'female', '(11) 99602-7731', { [agency]: 'inactive' }),
  person('leticia-prado', 'Letícia', 'Prado', 'Gerente de locação', 'female', '(11) 98450-3312', {
    [agency]: 'rentals',
  }),
  person('rafael-antunes', 'Rafael', 'Antunes', 'Financeiro', 'male', '(11) 96721-8805', { [agency]: 'financial' }),
  person('sofia-camargo', 'Sofia', 'Camargo', 'Corretora', 'female', '(11) 99187-4460', { [agency]: 'broker' }),
  person('thiago-barreto', 'Thiago', 'Barreto', 'Gerente de vendas', 'male', '(11) 97778-0912', {
    [agency]: 'manager',
  }),
  // The support has temporary access, which the agency's first notification mentions.
  person('suporte-kavori', 'Suporte', 'Kavori', 'Suporte', 'female', '(11) 4003-0000', { [agency]: 'guest' }),
  person('diego-vale', 'Diego', 'Vale', 'Diretor', 'male', '(31) 98702-6614', { [third!.database]: 'administrator' }),
];
