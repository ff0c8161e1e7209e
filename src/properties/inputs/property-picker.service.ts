import { inject, Injectable } from '@angular/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { Property } from '../property';
import type { PropertySearchType } from '../property-enums';
import type { PropertySearch, PropertySearchFields } from '../property-search';

export interface PropertyPickerParams {
  notAllowMultiple?: boolean;
  /** A tap on a property closes the picker with it. */
  chooseOnClick?: boolean;
  /** So many can be chosen; the smaller of the two holds. */
  maxSelection?: number;
  limitSelection?: number;
  propertySearchType?: PropertySearchType;
  /** Goes along with every request as it is. */
  queryParams?: string;
  showFilter?: boolean;
  /** Offers what partner networks share, too. */
  showNetworkProperties?: boolean;
  /** Without the networks, the one agency or network to search in. */
  database?: string;
  /** Offers the properties that were presented in this deal. */
  dealId?: string | number | null;
  showIconMoney?: boolean;
  sectionId?: string;
  owner?: PropertySearch['owner'];
  interest?: PropertySearch['interest'];
  fields?: PropertySearchFields;
  /** "available" unless it is given; null finds properties of any status. */
  status?: PropertySearchFields['status'];
  /** Offers to write down a new property where none is found. */
  creates?: boolean;
}

/** Lets somebody choose among the properties. Cancelling gives nothing. */
@Injectable({ providedIn: 'root' })
export class PropertyPicker {
  readonly #navigation = inject(Navigation);

  async pickOne(params: PropertyPickerParams = {}): Promise<Property | undefined> {
    return (await this.#open(params, false))[0];
  }

  /** In the order in which they were chosen. */
  pickMany(params: PropertyPickerParams = {}): Promise<Property[]> {
    return this.#open(params, true);
  }

  async #open(params: PropertyPickerParams, multiSelect: boolean): Promise<Property[]> {
    return [(await this.#navigation.openModal('SearchProperties', { ...params, multiSelect }, MEDIUM)) ?? []].flat();
  }
}
