/** The kinds of properties that a search finds. */
export const PropertySearchType = { OnlyProperty: 'properties', OnlyBuildings: 'buildings', All: 'all' } as const;
export type PropertySearchType = (typeof PropertySearchType)[keyof typeof PropertySearchType];

/** The views of the list pane on the properties page. */
export const PropertyContainerView = { List: 0, Filter: 1, Smartlist: 2, Map: 3 } as const;
export type PropertyContainerView = (typeof PropertyContainerView)[keyof typeof PropertyContainerView];

/** The menus of the gallery's toolbar. */
export const PropertyGalleryHeader = { menuDefault: 0, menuDragDrop: 1, menuSelect: 2 } as const;
export type PropertyGalleryHeader = (typeof PropertyGalleryHeader)[keyof typeof PropertyGalleryHeader];

/** How the gallery shows photos: all in a grid, or one after another. */
export const PropertyGalleryView = { PhotoGalleryList: 0, PhotoGallerySlide: 1 } as const;
export type PropertyGalleryView = (typeof PropertyGalleryView)[keyof typeof PropertyGalleryView];

/** What the property picker searches by: its opener's conditions, a typed text, or the filter. */
export const PropertySearchFilterType = { All: 0, SearchText: 1, Filter: 2 } as const;
export type PropertySearchFilterType = (typeof PropertySearchFilterType)[keyof typeof PropertySearchFilterType];

/** The lists of options in the filter. */
export const PropertyFilterOption = {
  finality: 'finality',
  measure: 'measure',
  order: 'order',
  stage: 'stage',
  status: 'status',
  searchType: 'searchType',
  type: 'type',
} as const;
export type PropertyFilterOption = (typeof PropertyFilterOption)[keyof typeof PropertyFilterOption];

/** The lists of options in the form. */
export const PropertyPopoverType = {
  finality: 'finality',
  measure: 'measure',
  stage: 'stage',
  status: 'status',
  propertyType: 'type',
} as const;
export type PropertyPopoverType = (typeof PropertyPopoverType)[keyof typeof PropertyPopoverType];

/** The area field for a range. */
export const PropertyAreaType = { BuildingArea: 'area', LotArea: 'lot_area', UsefulArea: 'useful_area' } as const;
export type PropertyAreaType = (typeof PropertyAreaType)[keyof typeof PropertyAreaType];

/** How the details show a record: the present one, a revision, or a possible duplicate. */
export const PropertyViewType = { Default: 'property', Revision: 'revision', Duplicate: 'duplicate' } as const;
export type PropertyViewType = (typeof PropertyViewType)[keyof typeof PropertyViewType];
