/*
 * Lists, saves and deletes an agency's teams. Records hold only uids, and each reply looks up the
 * names and pictures in the profiles, so these are as current as the profiles. One POST route both
 * creates and changes teams, depending on `db_id`. Before a deletion, the hook asks whether boards
 * still need the team.
 */
import type { UserProfile } from '#core/user/user-profile';
import type { UserSelection, UserTeam } from '#core/user/user-team';
import { Refusal, refuse } from '#local/refusal';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { Hook } from '#local/store/hook';
import { accountIn } from './user-records.ts';

export type StoredTeam = Omit<UserTeam, 'db_id' | 'users'> & Stored & { members: string[]; created_at: string };

/** Teams store their members' uids. */
export const userTeams = openOnce<StoredTeam>({
  name: 'user_team',
  columns: { name: (team) => team.name.toLowerCase(), members: (team) => team.members },
  orders: [['name']],
});

/** Returns the names of the boards that are restricted to a team. A team with such boards can't be deleted. */
export const restrictedToTeam = new Hook<(database: string, team: number) => string[]>();

export function registerTeams(services: Services): void {
  const { api, documents } = services;
  const teams = userTeams(services);
  // Gives a list of one or none, so it serves both to build the reply and to test membership.
  // Deactivated users still count, because their account entry remains.
  const member = (database: string, uid: string): UserSelection[] => {
    const profile = documents.get<UserProfile>('usersProfile', uid);
    if (!profile || !accountIn(profile, database)) return [];
    const { fullname: name, nickname = '', profile_image_url = '', function: work = '' } = profile;
    return [{ db_id: uid, name, nickname, profile_image_url, function: work }];
  };
  const shown = (database: string, { db_id, name, members }: StoredTeam): UserTeam => ({
    db_id: String(db_id),
    name,
    users: members.flatMap((uid) => member(database, uid)),
  });

  api.get('/user-teams', {}, ({ database }) => teams.all(database, {}, ['name']).map((team) => shown(database, team)));
  api.post<Partial<UserTeam>>('/user-teams', { admin: true }, ({ database, body }) => {
    const name = body.name?.trim() || refuse(400, 'Invalid request');
    const sent = body.users ?? [];
    const gone = sent.filter(({ action }) => action === 'DELETE').map((user) => user.db_id);
    // Keep members whom a colleague has added meanwhile. Clients mark the removed ones with "DELETE".
    const before = (body.db_id && teams.get(database, body.db_id)?.members) || [];
    // With a and b stored, and b sent as "DELETE" along with a new c, `named` is a, b, c and
    // `members` is a, c. "DELETE" wins if a user is sent twice.
    const named = [...new Set([...before, ...sent.map((user) => user.db_id)])];
    const members = named.filter((uid) => !gone.includes(uid) && member(database, uid).length);
    const stored = body.db_id
      ? (teams.update(database, body.db_id, { name, members }) ?? refuse(404, 'Not found'))
      : teams.insert(database, { name, members, created_at: new Date().toISOString() });
    return shown(database, stored);
  });
  api.delete('/user-team/:id', { admin: true }, ({ database, params }) => {
    // If nothing is registered with the hook, no board counts as restricted and the team can be
    // deleted.
    const used_by = restrictedToTeam.get(services)?.(database, Number(params['id'])) ?? [];
    if (used_by.length) throw new Refusal(409, 'teamInUse', undefined, undefined, { used_by });
    if (!teams.remove(database, params['id']!)) refuse(404, 'Not found');
    return {};
  });
}
