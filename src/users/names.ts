import type { UserProfile } from '#core/user/user-profile';
import type { UserTeam } from '#core/user/user-team';
import type { UserEntry } from '#core/user/users.service';

declare module '#core/navigation/names' {
  interface Screens {
    /** Where details lie over the list, it opens itself again with the user or the team that was tapped. */
    'settings/users': Opens<{ userNickname?: string; userSelected?: UserEntry; teamSelected?: UserTeam }>;
    TeamFormComponent: Opens<{ formType: 'create_team' | 'edit_team'; teamProfile?: UserTeam }, UserTeam>;
    'user-migration-data': Opens;
    /** Without a nickname it shows the signed-in user. */
    'user-profile': Opens<{ nickname?: string }>;
    /** The uid serves for who has no nickname. */
    UserProfileEditComponent: Opens<{ nickname: string; uid?: string }, UserProfile>;
  }
}
