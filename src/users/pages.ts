/*
 * Registers the screens for users and teams. Each `load` uses a dynamic import, so a screen's code
 * is fetched when it is called for. Screen names must match the keys declared in `names.ts`.
 */
import type { Area } from '#core/navigation/area';

export const users: Area = {
  screens: [
    {
      name: 'settings/users',
      address: 'settings/users/:userNickname?',
      administrators: true,
      load: () => import('./list/users.page').then((m) => m.UsersPage),
    },
    {
      name: 'user-profile',
      address: 'user-profile/:nickname?',
      // The nickname in the address is optional, which fits the declared parameters of this
      // screen.
      load: () => import('./profile/user-profile.component').then((m) => m.UserProfileComponent),
    },
    {
      name: 'UserProfileEditComponent',
      load: () => import('./profile-form/user-profile-edit.component').then((m) => m.UserProfileEditComponent),
    },
    { name: 'TeamFormComponent', load: () => import('./teams/team-form.component').then((m) => m.TeamFormComponent) },
    {
      name: 'user-migration-data',
      load: () => import('./transfer/user-data-transfer.component').then((m) => m.UserDataTransferComponent),
    },
  ],
};
