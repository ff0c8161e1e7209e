/** The look of the page of a single property. */
export interface SitePropertyDetails {
  property_details_background: 'full' | 'partial' | 'none';
  [more: string]: unknown;
}
