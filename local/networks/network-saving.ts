/*
 * Turns what a client sends about a network into a stored record. Creating one sorts the wanted
 * members into colleagues and users of other agencies, stores everything in one insert and then
 * tells the invited users. The cleaning of the content is separate and also accepts an earlier
 * record; key, owner, memberships and dates are no part of its result.
 */
import { foldAccents } from '#core/texts/fold-accents';
import type { UserProfile } from '#core/user/user-profile';
import { keptPicture } from '#local/files/pictures';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { fillNetwork, type Network } from '#networks/network';
import { newMembership, tell } from './memberships.ts';
import { EVERYBODY, networkOf, networkRecords, type StoredNetwork, worksIn } from './network-records.ts';

type Content = Omit<StoredNetwork, keyof Stored | 'database' | 'owner' | 'memberships' | 'portal_since' | 'created_at'>;

/** The content of a network as the wizard sends it, without blank entries. */
export function contentOf(services: Pick<Services, 'files'>, given: Partial<Network>, before?: StoredNetwork): Content {
  // Sent fields replace the earlier ones and the others keep their value, so the checks below
  // apply to the combined network.
  const sent = fillNetwork({ ...(before as Partial<Network> | undefined), ...given });
  const name = sent.name.trim() || refuse(400, 'Invalid request');
  // Gives whole days, never negative: 7.9 becomes 7, while -3 and text that isn't a number become
  // 0.
  const days = (value: unknown): number => Math.max(0, Math.trunc(Number(value)) || 0);
  return {
    name,
    description: sent.description,
    email: sent.email.filter((address) => address.trim()),
    phone: sent.phone.filter((phone) => phone.number.trim()),
    social_networks: sent.social_networks.filter((network) => network.account.trim()),
    site: sent.site,
    cities: sent.cities,
    private: sent.private,
    allow_sync_only_real_estate: sent.allow_sync_only_real_estate,
    rental_updated_days: days(sent.rental_updated_days),
    sale_updated_days: days(sent.sale_updated_days),
    profile_image_url: keptPicture(
      services,
      'networks',
      sent.profile_image ?? sent.profile_image_url,
      before?.profile_image_url ?? null,
    ),
  };
}

/**
 * Creates a network. Its members are the creator and the chosen colleagues or the whole agency. Users of other agencies
 * are invited.
 */
export function createNetwork(
  services: Services,
  { user, database }: Pick<Call, 'user' | 'database'>,
  sent: Partial<Network>,
  at = new Date().toISOString(),
): StoredNetwork {
  const { members, other_members } = fillNetwork(sent);
  // Users who don't exist or don't work in the agency are dropped without an error. The creator is
  // left out because `own` already covers them.
  const colleagues = members.filter(
    (one) => one.database === database && one.user_id !== user.uid && isUser(services, one),
  );
  // With no members chosen, the whole agency joins. The sent list decides, not the filtered one:
  // if all the chosen users are dropped, the creator joins alone.
  const own = newMembership({ user_id: user.uid, database, all: !members.length }, at);
  const invited = other_members.filter((one) => one.database !== database && isUser(services, one));
  const network = networkRecords(services).insert(EVERYBODY, {
    ...contentOf(services, sent),
    database: freeKey(services, sent.name ?? ''),
    owner: { user_id: user.uid, database },
    memberships: [
      own,
      ...colleagues.map((one) => newMembership({ user_id: one.user_id, database }, at)),
      ...invited.map((one) => newMembership({ user_id: one.user_id, database: one.database, waits_for: 'member' }, at)),
    ],
    portal_since: null,
    created_at: at,
  });
  for (const one of invited) tell(services, one, 'network_invitation', `${user.fullname}: ${network.name}`);
  return network;
}

function isUser(
  { documents }: Pick<Services, 'documents'>,
  { user_id, database }: { user_id: string; database: string },
): boolean {
  const profile = documents.get<UserProfile>('usersProfile', user_id);
  return !!profile && worksIn(profile, database);
}

/** "Imóveis sem Fronteiras" becomes "rede:imoveis-sem-fronteiras"; agencies have no colon in their keys. */
function freeKey(services: Services, name: string): string {
  const plain = foldAccents(name)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-+|-+$/g, '');
  let key = `rede:${plain}`;
  // The first network of a name gets no number; the next ones get -2, -3 and so on, until the key
  // is free.
  for (let n = 2; networkOf(services, key); n++) key = `rede:${plain}-${n}`;
  return key;
}
