/*
 * Merges the parameters of the entrance screens and of one block into the navigation module's
 * interfaces, so the compiler can relate each name to its own parameters.
 */
import type { CurrentUser, UserProfile } from '#core/user/user-profile';

declare module '#core/navigation/names' {
  interface Screens {
    'forgot-password': Opens<{ email?: string }>;
    'initial-config': Opens<{ configType?: string; token?: string; email?: string; userProfile?: UserProfile }>;
    'introduction-page': Opens;
    login: Opens<{ email?: string; message?: string }>;
    signup: Opens<{ email?: string; userProfile?: UserProfile }>;
  }

  interface Blocks {
    'menu-shortcuts': Shows<{ user?: CurrentUser }>;
  }
}
