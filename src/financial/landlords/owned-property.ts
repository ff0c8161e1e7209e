import type { PropertyPickerParams } from '#properties/inputs/property-picker.service';

/** Picker parameters for the properties of a landlord, whatever their status. */
export const ownedBy = (id: string, type: 'person' | 'organization'): PropertyPickerParams => ({
  notAllowMultiple: true,
  showFilter: false,
  chooseOnClick: true,
  propertySearchType: 'properties',
  status: null,
  owner: { id, type },
});

export const fullAddress = (property: { address?: string | null; address_complement?: string | null }): string =>
  [property.address, property.address_complement].filter(Boolean).join(' - ');
