/*
 * Gathers what the property form needs before it can be shown: settings, custom fields, features
 * and types. The four reads run side by side and come back as one FormSetup. The agency's settings
 * are first cut down to a few plain values with defaults, so the form doesn't have to deal with
 * absent groups.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, forkJoin, map, type Observable, of } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import type { FieldGroups } from '#core/fields/custom-field';
import { answerChoice, orLastAnswer } from '#settings/last-answer';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import { PropertyFeaturesService } from '#settings/property-features.service';
import type { PropertyType } from '#settings/property-type';
import { PropertyTypeService } from '#settings/property-type.service';
import { PropertyFieldsService } from '../property-fields.service';

/** The agency's settings that the form needs. */
export interface FormParameters {
  country: string;
  language: string;
  /** Codes are automatic, so users can't type them. */
  countsCodes: boolean;
  site: string;
  siteUrlAddition: string;
  rentsOnline: boolean;
}

/** The agency's settings, custom fields, types and features for properties. */
export interface FormSetup {
  parameters: FormParameters;
  fields: FieldGroups;
  features: PropertyFeatureGroups;
  types: PropertyType[];
}

/**
 * The settings are remembered after forForm has reduced them, not as the server's whole answer.
 */
const lastParameters = answerChoice<FormParameters>('property_form_parameters');

/** Reads the data of the property form. Once read, it is also available offline. */
@Injectable({ providedIn: 'root' })
export class FormSetupService {
  readonly #parameters = inject(ParametersService);
  readonly #fields = inject(PropertyFieldsService);
  readonly #features = inject(PropertyFeaturesService);
  readonly #types = inject(PropertyTypeService);

  /**
   * Emits once, when all four reads have completed; an error in one of them fails the whole. The
   * settings alone get a substitute here, the defaults of forForm({}).
   */
  read(): Observable<FormSetup> {
    return forkJoin({
      parameters: orLastAnswer(this.#parameters.getParameters().pipe(map(forForm)), lastParameters).pipe(
        catchError(() => of(forForm({}))),
      ),
      fields: this.#fields.getPropertyFieldsGrouped(),
      features: this.#features.getPropertiesFeatures(),
      types: this.#types.getPropertyTypes(),
    });
  }
}

/**
 * An empty country or language also gets the default, because of `||`. For {} the result is
 * 'Brasil', 'pt-BR', two empty strings and false for both flags.
 */
function forForm({ real_estate_data, codes, site_params, digital_real_estate }: AgencyParameters): FormParameters {
  return {
    country: real_estate_data?.regional_settings?.country || 'Brasil',
    language: real_estate_data?.regional_settings?.language || 'pt-BR',
    countsCodes: !!codes?.find(({ code_type }) => code_type === 'property')?.auto_generate,
    site: real_estate_data?.site ?? '',
    siteUrlAddition: site_params?.site_url_addition ?? '',
    rentsOnline: !!digital_real_estate?.active,
  };
}
