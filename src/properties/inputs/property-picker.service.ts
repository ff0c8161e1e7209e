import { inject, Injectable } from '@angular/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { Property } from '../property';
import type { PropertySearchType } from '../property-enums';
import type { PropertySearch, PropertySearchFields } from '../property-search';

export interface PropertyPickerParams {
  notAllowMultiple?: boolean;
  /** A click on a property closes the picker with it. */
  chooseOnClick?: boolean;
  /** The most properties that can be chosen; the smaller value counts. */
  maxSelection?: number;
  limitSelection?: number;
  propertySearchType?: PropertySearchType;
  /** A query text that is added to each request. */
  queryParams?: string;
  showFilter?: boolean;
  /** Also finds partners' properties. */
  showNetworkProperties?: boolean;
  /** The agency or network to search in, when `showNetworkProperties` isn't set. */
  database?: string;
  /** Also offers the properties that were presented in this deal. */
  dealId?: string | number | null;
  showIconMoney?: boolean;
  sectionId?: string;
  owner?: PropertySearch['owner'];
  interest?: PropertySearch['interest'];
  fields?: PropertySearchFields;
  /** "available" by default; null finds any status. Typed texts find all, unless `statusOnly` is set. */
  status?: PropertySearchFields['status'];
  /** Never offers properties in other states, such as for adverts. */
  statusOnly?: boolean;
}

/** Lets the user pick properties. */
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
