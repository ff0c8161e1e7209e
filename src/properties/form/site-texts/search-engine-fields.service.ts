import { inject, Injectable } from '@angular/core';
import type { Property } from '../../property';
import { applySiteUrlAddition, removeSiteUrlDomainPath, type SiteBase, typedSiteUrl } from '../../site-url';
import type { FormParameters } from '../form-setup.service';
import { AiTexts } from './ai-texts.service';
import { type AiField, isAiWrittenField } from './ai-written';
import {
  buildPriced,
  buildUrl,
  followPrice,
  type PricedField,
  pricedFields,
  type SiteWording,
} from './automatic-texts';
import { SiteWords } from './site-words.service';

const FIELDS = ['site_url', ...pricedFields] as const;
type SiteField = (typeof FIELDS)[number];
const PRICES = ['sale_value', 'rental_value', 'site_publish_price'] as const;

/**
 * Generates the property's address, title and summary for search engines while the form is edited. Texts that were stored
 * before or typed by the user only follow the price.
 */
@Injectable()
export class SearchEngineFields {
  readonly #words = inject(SiteWords);
  readonly #ai = inject(AiTexts);
  #wording!: SiteWording;
  #base: SiteBase = { domain: '', addition: '', word: '' };
  /** The texts that this form has generated. */
  #written: Partial<Record<SiteField, string>> = {};
  /** Other texts, each with the record for which it was stored or typed. */
  #kept = new Map<PricedField, { text: string; of: Property }>();

  /** The record with which the form opens. */
  begin(property: Property, { site, siteUrlAddition: addition }: FormParameters): Property {
    this.#wording = this.#words.wording();
    const site_url = applySiteUrlAddition(property.site_url, addition);
    this.#base = { domain: site_url.split('/')[0] || site, addition, word: this.#wording.text('property') };
    const empty = FIELDS.filter((field) => !property[field]);
    this.#written = Object.fromEntries(empty.map((field) => [field, '']));
    // A price may have been hidden while a text named it.
    const opened = { ...property, site_url, ...this.#words.followPrice(property, property) };
    this.#kept = new Map(pricedFields.map((field) => [field, { text: opened[field], of: opened }]));
    // The summary is generated after the first edit.
    return this.#rebuild(
      opened,
      empty.filter((field) => field !== 'site_meta_description'),
    );
  }

  /** Updates the texts after an edit. Returns the same object when nothing changes. */
  follow(property: Property): Property {
    return this.#rebuild(
      property,
      FIELDS.filter((field) => field === 'site_url' || !this.checkFieldsChatGPT(field, property)),
    );
  }

  /** Before a save, also generates the texts that the AI service should have written but didn't. */
  finish(property: Property): Property {
    return this.#rebuild(property, FIELDS);
  }

  /** The record without the texts that were generated in this form. */
  handWritten(property: Property): Property {
    const own = FIELDS.filter((field) => property[field] === this.#written[field]);
    return { ...property, ...Object.fromEntries(own.map((field) => [field, ''])) };
  }

  checkFieldsChatGPT(field: AiField, property: Property): boolean {
    return isAiWrittenField(field, this.#ai.integrations(), this.handWritten(property));
  }

  editablePath({ site_url, code }: Property): string {
    return removeSiteUrlDomainPath(site_url, this.#base.addition, code);
  }

  /** Sets the typed address. An empty one is generated again. */
  withTypedPath(property: Property, typed: string): Property {
    return this.#rebuild({ ...property, site_url: typedSiteUrl(typed, this.#base, property.code) }, ['site_url']);
  }

  #rebuild(property: Property, fields: readonly SiteField[]): Property {
    let rebuilt = property;
    for (const field of fields) {
      const text = this.#build(field, property);
      if (text !== property[field]) rebuilt = { ...rebuilt, [field]: text };
    }
    return rebuilt;
  }

  #build(field: SiteField, property: Property): string {
    const isOwn = property[field] === this.#written[field];
    // Every property needs an address.
    if (field === 'site_url')
      return isOwn || !property.site_url
        ? (this.#written.site_url = buildUrl(property, this.#base, this.#wording))
        : property.site_url;
    return isOwn ? (this.#written[field] = buildPriced(field, property, this.#wording)) : this.#keep(field, property);
  }

  #keep(field: PricedField, property: Property): string {
    const known = this.#kept.get(field);
    const of = known?.text === property[field] ? known.of : property;
    const isSamePrice = PRICES.every((price) => of[price] === property[price]);
    const text = isSamePrice ? of[field] : followPrice(field, of, property, this.#wording);
    this.#kept.set(field, { text, of });
    return text;
  }
}
