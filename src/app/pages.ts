import type { Area } from '#core/navigation/area';

/** The screens around the signed-in product. */
export const app: Area = {
  screens: [{ name: 'login', public: true, address: 'login', load: () => import('./sign-in/login.page').then((m) => m.LoginPage) }],
};
