import type { Area } from '#core/navigation/area';

/** Only the development build and the browser tests have it. */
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
