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
    /** A property as people outside the agency read it. It is read by its keys, unless the whole record is given. */
    NetworkPropertyPage: Opens<{ code?: RecordKey; database?: string; member_database?: string; property?: Property }>;
    /** The properties that fit one of a deal's search profiles; `properties` is their first page, where it has been read. */
    ProfileMatchingPropertiesComponent: Opens<{
      dealDetails: DealDetails;
      profile: DealSearchProfile;
      properties?: PropertiesMatchResult;
    }>;
    'properties-page': Opens<{
      /** "all" opens none; "0" leaves it to the other keys. */
      code?: RecordKey;
      db_id?: RecordKey;
      propertyDbId?: RecordKey;
      _id?: string;
      database?: string;
      member_database?: string;
      /** The property was shared in a chat; its details read this. */
      key_id?: string;
      smartListParams?: { smart_list?: string; all_brokers?: string };
      /** The list shows what this partner network shares, in place of the agency's own. */
      namespace?: string;
      /** The row that was tapped. It shows until the whole record is there. */
      row?: Property;
    }>;
    /** Reads the property by any of its keys; closes with the saved record. */
    'property/edit': Opens<{ _id?: string; form_type?: 'edit'; dbId?: RecordKey; code?: RecordKey }, Property>;
    /** Blank, or with `clone` a copy of the property, which needn't be stripped of its keys. */
    'property/new': Opens<{ clone?: boolean; property?: Property; propertyType?: 'building' }, Property>;
    /** The details as a modal. */
    'property/show': Opens<{ code: RecordKey; database?: string }, { deleted: boolean }>;
    /** Closes with the settings; with the `cloning_type` "one" its opener goes on to the form. */
    PropertyCloneModalComponent: Opens<
      Omit<PropertyCloneSettings, 'availability' | 'property_block'>,
      PropertyCloneSettings
    >;
    /** Closes with a copy of the property that has the edited text. */
    PropertyDescriptionEditorComponent: Opens<
      { property: Property; field: 'description' | 'site_description' | 'house_rules' },
      Property
    >;
    /** A record that stands in no list, such as one of the history. It is shown as it is, and can't be changed. */
    PropertyDetailsComponent: Opens<{ property: Property; propertyType: PropertyViewType }>;
    PropertyDetailsFeaturesComponent: Opens<{ features: PropertyFeatureGroups }>;
    /** Closes with an edited copy, which the opener saves. */
    PropertyFeatureFormComponent: Opens<{ popoverState?: string; feature?: PropertyFeature }, PropertyFeature>;
    /** A page, or a modal where the details are one. They read the property again when it has closed. */
    PropertyGalleryComponent: Opens<{
      photos: Property['photos'];
      multimedias: Property['multimidias'];
      propertyId?: string;
      propertyDbId: string;
      propertyCode: string;
      /** The network whose partner shows it, or the agency. */
      database?: string;
      coverPhoto: Property['cover_photo'];
      coverPhotoPrivate: Property['cover_photo_private'];
      networkProperty: boolean;
      /** The user may only read the property, or it is a revision. */
      readonly?: boolean;
    }>;
    PropertyListModalComponent: Opens<{ properties: readonly Property[] }>;
    /** The table of a building's units; closes with true when it has saved some. */
    PropertyUnitiesComponent: Opens<{ properties: readonly BuildingUnit[] }, boolean>;
    /** Closes with a list when `multiSelect` is set. `PropertyPicker` opens it and knows which of the two comes back. */
    SearchProperties: Opens<PropertyPickerParams & { multiSelect?: boolean }, Property | Property[]>;
  }

  interface Blocks {
    /**
     * It fills its pane and draws its own way back, which emits `onAfterPropertyClose`. When it goes on to another
     * property by itself, it writes `code`, `database`, `propertyDbId` and `_id` into the page's parameters.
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
    /** `refreshPropertiesSalesMirror` counts up whenever the units were changed from outside. */
    'property-sales-mirror': Shows<{ property: Property; refreshPropertiesSalesMirror?: number }>;
  }
}
