import type { AccessLevel } from '#core/user/user-rules';
import type { DealDetails } from '#deals/deal';
import type { PropertiesMatchResult } from '#deals/deal-matches';
import type { DealSearchProfile } from '#deals/deal-search-profile';
import type { NetworkProposal } from '#networks/network-proposal';
import type { PropertyFeature, PropertyFeatureGroups } from '#settings/property-feature';
import type { ChosenFeature } from './inputs/feature-choice';
import type { PropertyPickerParams } from './inputs/property-picker.service';
import type { Property, PropertyKeys } from './property';
import type { BuildingUnit, PropertyCloneSettings } from './property-answers';
import type { PropertyViewType } from './property-enums';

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
    FinancingSimulatorComponent: Opens<{ saleValue: number }>;
    /** A property as shown outside the agency. It is read by its keys, unless `property` has the whole record. */
    NetworkPropertyPage: Opens<{ code?: RecordKey; database?: string; member_database?: string; property?: Property }>;
    /** The properties that fit one of a deal's search profiles. `properties` may have the first page. */
    ProfileMatchingPropertiesComponent: Opens<{
      dealDetails: DealDetails;
      profile: DealSearchProfile;
      properties?: PropertiesMatchResult;
    }>;
    'properties-page': Opens<{
      /** "all" opens no property. With "0" the other keys name it. */
      code?: RecordKey;
      db_id?: RecordKey;
      propertyDbId?: RecordKey;
      _id?: string;
      database?: string;
      member_database?: string;
      /** The key of a property that was shared in a chat. */
      key_id?: string;
      smartListParams?: { smart_list?: string; all_brokers?: string };
      /** Shows only the properties that this partner network shares. */
      namespace?: string;
      /** The clicked row, which is shown until the whole record has been read. */
      row?: Property;
    }>;
    /** Edits a property, which may be named by any of its keys. Closes with the saved record. */
    'property/edit': Opens<{ _id?: string; form_type?: 'edit'; dbId?: RecordKey; code?: RecordKey }, Property>;
    /** A blank form, or with `clone` a copy of the property. The form removes its keys. */
    'property/new': Opens<{ clone?: boolean; property?: Property; propertyType?: 'building' }, Property>;
    'property/show': Opens<{ code: RecordKey; database?: string }, { deleted: boolean }>;
    /** Closes with the settings. With the `cloning_type` "one" its opener then opens the form. */
    PropertyCloneModalComponent: Opens<
      Omit<PropertyCloneSettings, 'availability' | 'property_block'>,
      PropertyCloneSettings
    >;
    /** Closes with a copy of the property that has the edited text. */
    PropertyDescriptionEditorComponent: Opens<
      { property: Property; field: 'description' | 'site_description' | 'house_rules' },
      Property
    >;
    /** Shows a given record read-only, such as a revision. */
    PropertyDetailsComponent: Opens<{ property: Property; propertyType: PropertyViewType }>;
    PropertyDetailsFeaturesComponent: Opens<{ features: PropertyFeatureGroups }>;
    /** Closes with an edited copy, which the opener saves. */
    PropertyFeatureFormComponent: Opens<{ popoverState?: string; feature?: PropertyFeature }, PropertyFeature>;
    /** A page, or a modal above a modal. The details read the property again when it is closed. */
    PropertyGalleryComponent: Opens<{
      photos: Property['photos'];
      multimedias: Property['multimidias'];
      propertyId?: string;
      propertyDbId: string;
      propertyCode: string;
      /** The database of the agency, or of the network for a partner's property. */
      database?: string;
      coverPhoto: Property['cover_photo'];
      coverPhotoPrivate: Property['cover_photo_private'];
      networkProperty: boolean;
      /** Set for revisions, and when the user may only read the property. */
      readonly?: boolean;
    }>;
    PropertyListModalComponent: Opens<{ properties: readonly Property[] }>;
    /** The table of a building's units; closes with true when it has saved some. */
    PropertyUnitiesComponent: Opens<{ properties: readonly BuildingUnit[] }, boolean>;
    /** Closes with a list when `multiSelect` is set. Open it with `PropertyPicker`, which returns the right type. */
    SearchProperties: Opens<PropertyPickerParams & { multiSelect?: boolean }, Property | Property[]>;
  }

  interface Blocks {
    /**
     * Fills its pane. Its back button emits `onAfterPropertyClose`. To open another property itself, it sets `code`,
     * `database`, `propertyDbId` and `_id` in the page's parameters.
     */
    'property-details': Shows<
      { property: Property | PropertyKeys },
      {
        onAfterPropertyClose: void;
        onAfterPropertyDeleted: void;
        onAfterHeaderBackgroundChange: boolean;
        refreshPropertyList: void;
      }
    >;
    /** `proposals` are the accepted partnerships. */
    'property-performance': Shows<{ property: Property; proposals?: readonly NetworkProposal[] }>;
    /** Raise `refreshPropertiesSalesMirror` after the units were changed elsewhere. */
    'property-sales-mirror': Shows<{
      property: Property;
      refreshPropertiesSalesMirror?: number;
      accessLevel?: AccessLevel | null;
    }>;
  }
}
