import type { PropertyFeatureGroups } from '#settings/property-feature';
import type { ChosenFeature } from './inputs/feature-choice';
import type { Property } from './property';

declare module '#core/navigation/names' {
  interface Screens {
    /** Closes with the chosen features; `featuresByCategory` groups them. */
    FeaturesComponent: Opens<
      {
        features: PropertyFeatureGroups;
        featuresSelected?: Record<string, ChosenFeature[]> | null;
        rotationFeatureSelected?: readonly ChosenFeature[] | null;
      },
      ChosenFeature[]
    >;
    'properties-page': Opens<{
      code?: RecordKey;
      db_id?: RecordKey;
      propertyDbId?: RecordKey;
      _id?: string;
      database?: string;
    }>;
    /** Reads the property by any of its keys; closes with the saved record. */
    'property/edit': Opens<{ _id?: string; form_type?: 'edit'; dbId?: RecordKey; code?: RecordKey }, Property>;
    /** Blank, or with `clone` a copy of the property, which needn't be stripped of its keys. */
    'property/new': Opens<{ clone?: boolean; property?: Property; propertyType?: 'building' }, Property>;
    /** Closes with a copy of the property that has the edited text. */
    PropertyDescriptionEditorComponent: Opens<
      { property: Property; field: 'description' | 'site_description' | 'house_rules' },
      Property
    >;
    PropertyDetailsFeaturesComponent: Opens<{ features: PropertyFeatureGroups }>;
    SearchProperties: Opens<{ multiSelect?: boolean; showFilter?: boolean; propertySearchType?: string }, Property>;
  }
}
