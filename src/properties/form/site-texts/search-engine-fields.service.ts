import { inject, Injectable } from '@angular/core';
import type { Property } from '../../property';
import { applySiteUrlAddition, removeSiteUrlDomainPath, type SiteBase, typedSiteUrl } from '../../site-url';
import type { FormParameters } from '../form-setup.service';
import { AiTexts } from './ai-texts.service';
import { type AiField, isAiWrittenField } from './ai-written';
import { asGenerated, buildPriced, buildUrl, pricedFields, type SiteWording } from './automatic-texts';
import { SiteWords } from './site-words.service';

const FIELDS = ['site_url', ...pricedFields] as const;
type SiteField = (typeof FIELDS)[number];

/**
 * Generates the property's address, title and summary for search engines while the form is edited. It replaces only texts
 * that it has generated itself, and never those that the user has typed.
 */
@Injectable()
export class SearchEngineFields {
  readonly #words = inject(SiteWords);
  readonly #ai = inject(AiTexts);
  #wording!: SiteWording;
  #base: SiteBase = { domain: '', addition: '', word: '' };
  #written: Partial<Record<SiteField, string>> = {};
  #opened!: Property;
  /**
   * Texts that were generated before the form was opened, as they would be generated for the record with which it opens.
   * They only follow the price. The AI service doesn't write them again.
   */
  #stored = new Map<SiteField, string | undefined>();

  /** The record with which the form opens. */
  begin(property: Property, { site, siteUrlAddition: addition }: FormParameters): Property {
    this.#opened = property;
    this.#wording = this.#words.wording();
    const site_url = applySiteUrlAddition(property.site_url, addition);
    this.#base = { domain: site_url.split('/')[0] || site, addition, word: this.#wording.text('property') };
    const empty = FIELDS.filter((field) => !property[field]);
    this.#stored.clear();
    // A title that names the price must follow it. The address stays: people have the link.
    for (const field of pricedFields) {
      const generated = property[field] && asGenerated(field, property, this.#wording);
      if (generated) this.#stored.set(field, generated);
    }
    this.#written = Object.fromEntries([...empty, ...this.#stored.keys()].map((field) => [field, property[field]]));
    // The summary is generated after the first edit.
    return this.#rebuild(
      { ...property, site_url },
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
    const own = FIELDS.filter((field) => property[field] === this.#written[field] && !this.#stored.has(field));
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
      // Every property needs an address.
      if (property[field] !== this.#written[field] && (field !== 'site_url' || property.site_url)) continue;
      const text = this.#build(field, property);
      if (text === this.#stored.get(field)) continue;
      if (this.#stored.has(field)) this.#stored.set(field, undefined);
      this.#written[field] = text;
      if (text !== property[field]) rebuilt = { ...rebuilt, [field]: text };
    }
    return rebuilt;
  }

  #build(field: SiteField, property: Property): string {
    if (field === 'site_url') return buildUrl(property, this.#base, this.#wording);
    const { sale_value, rental_value, site_publish_price } = property;
    const source = this.#stored.has(field)
      ? { ...this.#opened, sale_value, rental_value, site_publish_price }
      : property;
    return buildPriced(field, source, this.#wording);
  }
}
