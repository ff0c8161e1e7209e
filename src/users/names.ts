import type { UserTeam } from '#core/user/user-team';

declare module '#core/navigation/names' {
  interface Screens {
    TeamFormComponent: Opens<{ formType: 'create_team' | 'edit_team'; teamProfile?: UserTeam }, UserTeam>;
    'user-profile': Opens<{ nickname: string }>;
  }
}
