/*
 * Moves the rotations noted on a user's document into the rotation records, once the user has an
 * account at the agency. The noted list is emptied afterwards, so repeated calls add nobody twice.
 */
import type { CurrentUser, UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import { accountIn } from '#local/users/user-records';
import { dealRotations } from './rotation-records.ts';

/** Adds new users to the rotations that were chosen in their invitation. */
export function addInvitedUsers({ documents, db }: Pick<Services, 'documents' | 'db'>, database: string): void {
  type Invited = CurrentUser & { deals_rotations_ids?: (string | number)[] };
  const records = dealRotations({ db });
  for (const { data } of documents.find<Invited>('users')) {
    if (!data.deals_rotations_ids?.length) continue;
    const profile = documents.get<UserProfile>('usersProfile', data.uid);
    // Users who haven't joined yet keep their list and are tried again at the next call.
    if (!profile || !accountIn(profile, database)) continue;
    for (const id of data.deals_rotations_ids) {
      const rule = records.get(database, id);
      // Replaces an existing entry of the same user, who thus stands once in the rule, at its end.
      const users = [
        ...(rule?.users ?? []).filter((user) => user.db_id !== data.uid),
        { db_id: data.uid, created_at: new Date().toISOString() },
      ];
      records.update(database, id, { users });
    }
    documents.update('users', data.uid, { deals_rotations_ids: [] });
  }
}
