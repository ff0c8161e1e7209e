import type { Area } from '#core/navigation/area';

export const settings: Area = {
  screens: [
    {
      name: 'settings',
      // Not "settings/…", where the lists stand.
      address: 'administrator/:page?',
      administrators: true,
      load: () => import('./administrator/administrator.page').then((m) => m.AdministratorPage),
    },
    {
      name: 'real-estate-edit',
      load: () => import('./agency/real-estate-form.component').then((m) => m.RealEstateFormComponent),
    },
    {
      name: 'digital-real-estate-settings',
      address: 'digital-real-estate-settings',
      administrators: true,
      load: () =>
        import('./digital/digital-real-estate-parameters.component').then(
          (m) => m.DigitalRealEstateParametersComponent,
        ),
    },
    {
      name: 'ParametersRevisionComponent',
      load: () => import('./revision/parameters-revision.component').then((m) => m.ParametersRevisionComponent),
    },
  ],
};
