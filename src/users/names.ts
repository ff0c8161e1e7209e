import type { UserProfile } from '#core/user/user-profile';
import type { UserTeam } from '#core/user/user-team';
import type { UserEntry } from '#core/user/users.service';

declare module '#core/navigation/names' {
  interface Screens {
    /** On small screens the page opens itself a second time with the tapped user or team. */
    'settings/users': Opens<{ userNickname?: string; userSelected?: UserEntry; teamSelected?: UserTeam }>;
    TeamFormComponent: Opens<{ formType: 'create_team' | 'edit_team'; teamProfile?: UserTeam }, UserTeam>;
    'user-migration-data': Opens;
    /** Without a nickname the page shows the signed-in user. */
    'user-profile': Opens<{ nickname?: string }>;
    /** Pass the uid for users without a nickname. */
    UserProfileEditComponent: Opens<{ nickname: string; uid?: string }, UserProfile>;
  }
}
