/*
 * Fills one demo agency with teams, fuller profiles for some of its users and one user whose
 * invitation is still open. It does nothing for other databases. Only the invited user is created
 * here. The teams and profiles refer to the others by fixed uids.
 */
import { randomBytes } from 'node:crypto';
import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import { rulePresets } from '../rule-presets.ts';
import { userTeams } from '../teams.ts';
import { createUser } from '../user-records.ts';

/**
 * Team names with the uids of their members. A user can be in several teams, as `bruno-nakamura`
 * is.
 */
const TEAMS: Record<string, string[]> = {
  Vendas: ['thiago-barreto', 'bruno-nakamura', 'sofia-camargo'],
  Locação: ['leticia-prado', 'bruno-nakamura'],
  Financeiro: ['rafael-antunes', 'ana-martins'],
};

/**
 * One object shared by the profiles below, so a change to it shows in each of them.
 */
const IN_SAO_PAULO = { city: 'São Paulo', state: 'SP', country: 'Brasil' };

/** Profiles that some users have filled in. */
const TOLD: Record<string, Partial<UserProfile>> = {
  'ana-martins': {
    about: 'Fundou a Serra Azul depois de dez anos vendendo apartamentos nos Jardins. Atende investidores e permutas.',
    license: '61.204-F',
    site: 'www.serraazul.exemplo',
    social_networks: [{ name: 'Instagram', account: 'serraazul.exemplo' }],
    address: IN_SAO_PAULO,
  },
  'bruno-nakamura': {
    about: 'Conhece cada rua de Pinheiros, Vila Madalena e Perdizes. Atende em português, inglês e japonês.',
    license: '184.730-F',
    site: 'https://www.serraazul.exemplo/bruno',
    social_networks: [
      { name: 'Instagram', account: 'bruno.imoveis.exemplo' },
      { name: 'Facebook', account: 'bruno.imoveis.exemplo' },
    ],
    address: IN_SAO_PAULO,
  },
  'sofia-camargo': {
    about: 'Especialista em primeiro imóvel e financiamento.',
    license: '210.455-F',
    address: IN_SAO_PAULO,
  },
};

/** Teams, and a user who hasn't accepted the invitation yet. */
export function writeDemoUsers(services: Services, database: string): void {
  if (database !== 'serra-azul') return;
  for (const [name, members] of Object.entries(TEAMS))
    userTeams(services).insert(database, { name, members, created_at: '2025-02-03T12:00:00.000Z' });

  for (const [uid, told] of Object.entries(TOLD)) services.documents.update('usersProfile', uid, told);

  const email = 'marcos@kavori.local';
  // The random password is neither stored here nor returned, so nobody learns it. The uid is read
  // back from the new account, which keeps account and profile under the same one.
  const { uid } = services.accounts.create(email, randomBytes(24).toString('base64url'), 'marcos-vidal');
  // The membership is already active while the status is still pending. `ownsAddress` requires an
  // accepted invitation, so this user doesn't hold the e-mail address yet, and the invitation
  // routes accept only users with this status.
  const invited: UserProfile = {
    uid,
    email,
    fullname: 'Marcos Vidal',
    firstname: 'Marcos',
    lastname: 'Vidal',
    nickname: 'marcos.vidal',
    function: 'Corretor',
    status: 'pending',
    database,
    databases: [database],
    databases_config: [
      { database, name: 'Serra Azul Imóveis', account_type: 'estate_agent', active: true, admin: false },
    ],
  };
  createUser(services, invited, { [database]: rulePresets['broker']! });
}
