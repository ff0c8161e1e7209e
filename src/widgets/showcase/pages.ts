import type { Area } from '#core/navigation/area';

/** Included only in the development build and the browser tests. */
export const showcase: Area = {
  screens: [
    {
      name: 'showcase',
      public: true,
      address: 'showcase/:section?',
      load: () => import('./showcase.page').then((m) => m.ShowcasePage),
    },
  ],
};
