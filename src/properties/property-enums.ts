/** What a property search finds. */
export const PropertySearchType = { OnlyProperty: 'properties', OnlyBuildings: 'buildings', All: 'all' } as const;
export type PropertySearchType = (typeof PropertySearchType)[keyof typeof PropertySearchType];

/** What the list pane of the properties page shows. */
export const PropertyContainerView = { List: 0, Filter: 1, Smartlist: 2, Map: 3 } as const;
export type PropertyContainerView = (typeof PropertyContainerView)[keyof typeof PropertyContainerView];

/** Which menu the toolbar of the gallery shows. */
export const PropertyGalleryHeader = { menuDefault: 0, menuDragDrop: 1, menuSelect: 2 } as const;
export type PropertyGalleryHeader = (typeof PropertyGalleryHeader)[keyof typeof PropertyGalleryHeader];

/** The area that a range is about. */
export const PropertyAreaType = { BuildingArea: 'area', LotArea: 'lot_area', UsefulArea: 'useful_area' } as const;
export type PropertyAreaType = (typeof PropertyAreaType)[keyof typeof PropertyAreaType];

/** How the details show a record: as it is, as somebody wants to change it, or as a possible twin. */
export const PropertyViewType = { Default: 'property', Revision: 'revision', Duplicate: 'duplicate' } as const;
export type PropertyViewType = (typeof PropertyViewType)[keyof typeof PropertyViewType];
