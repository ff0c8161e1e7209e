/*
 * Lists the settings screens for the navigation and ties each name to a function that imports its
 * component. The imports sit inside `load`, so reading this table doesn't pull in the screens
 * themselves. The names are the keys that `names.ts` adds to `Screens`, where the parameters and
 * results of the screens are typed. The entries with an address are also marked for
 * administrators.
 */
import type { Area } from '#core/navigation/area';

export const settings: Area = {
  screens: [
    {
      name: 'settings',
      // "settings/…" is the address of the lists.
      address: 'administrator/:page?',
      administrators: true,
      load: () => import('./administrator/administrator.page').then((m) => m.AdministratorPage),
    },
    {
      name: 'real-estate-edit',
      // Has no address, because it is opened over another screen, which gets the saved
      // `RealEstate` back when this one closes.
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
      // Has no address either: its parameter is a whole `AgencyParameters` object, which the
      // opener passes along.
      load: () => import('./revision/parameters-revision.component').then((m) => m.ParametersRevisionComponent),
    },
    {
      name: 'settings/custom-fields',
      address: 'settings/custom-fields',
      administrators: true,
      load: () => import('./custom-fields/custom-fields.page').then((m) => m.CustomFieldsPage),
    },
    {
      name: 'settings/media-sources',
      address: 'settings/media-sources',
      administrators: true,
      load: () => import('./catalogues/media-sources.page').then((m) => m.MediaSourcesPage),
    },
    {
      name: 'settings/neighborhoods',
      address: 'settings/neighborhoods',
      administrators: true,
      load: () => import('./catalogues/neighborhoods.page').then((m) => m.NeighborhoodsPage),
    },
    {
      name: 'settings/property-features',
      address: 'settings/property-features',
      administrators: true,
      load: () => import('./catalogues/property-features.page').then((m) => m.PropertyFeaturesPage),
    },
    {
      name: 'settings/property-types',
      address: 'settings/property-types',
      administrators: true,
      load: () => import('./catalogues/property-types.page').then((m) => m.PropertyTypesPage),
    },
    {
      name: 'settings/tags',
      address: 'settings/tags',
      administrators: true,
      // This class name ends in `Component`, unlike those of the other lists.
      load: () => import('./catalogues/tags.page').then((m) => m.TagsComponent),
    },
  ],
};
