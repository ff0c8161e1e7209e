import { inject, Injectable } from '@angular/core';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import type { Property } from '../../property';
import { applySiteUrlAddition, removeSiteUrlDomainPath, type SiteBase, typedSiteUrl } from '../../site-url';
import type { FormParameters } from '../form-setup.service';
import { AiTexts } from './ai-texts.service';
import { type AiField, isAiWrittenField } from './ai-written';
import { buildMetaDescription, buildSiteTitle, buildUrl, type SiteWording } from './automatic-texts';

const FIELDS = ['site_url', 'site_title', 'site_meta_description'] as const;
type SiteField = (typeof FIELDS)[number];

/**
 * Generates the property's address, title and summary for search engines while the form is edited. It replaces only texts
 * that it has generated itself, and never those that the user has typed.
 */
@Injectable()
export class SearchEngineFields {
  readonly #texts = inject(TranslateUtils);
  readonly #languages = inject(TextsService);
  readonly #masks = inject(MasksService);
  readonly #ai = inject(AiTexts);
  /** The site's language, which is the agency's. */
  #language?: string | undefined;
  readonly #wording: SiteWording = {
    text: (key) => this.#texts.getTranslation(key, undefined, this.#language),
    counted: (count, key) => this.#texts.getTranslationPluralized(count, key, this.#language),
    money: (value) => this.#masks.currency().prefix + this.#masks.maskFloatFormat(value),
  };
  #base: SiteBase = { domain: '', addition: '', word: '' };
  #written: Partial<Record<SiteField, string>> = {};
  /**
   * Texts that were generated before the form was opened, as they would be generated for the record with which it opens.
   * They stay until an edit changes that. The AI service doesn't write them again.
   */
  #stored = new Map<SiteField, string | undefined>();

  /** The record with which the form opens. */
  begin(property: Property, { site, siteUrlAddition: addition, language }: FormParameters): Property {
    this.#language = this.#languages.prepared(language);
    const site_url = applySiteUrlAddition(property.site_url, addition);
    this.#base = { domain: site_url.split('/')[0] || site, addition, word: this.#wording.text('property') };
    const empty = FIELDS.filter((field) => !property[field]);
    this.#stored.clear();
    // A title that names the price must follow it. The address stays: people have the link.
    for (const field of ['site_title', 'site_meta_description'] as const) {
      const generated = property[field] && this.#asGenerated(field, property);
      if (generated) this.#stored.set(field, generated);
    }
    this.#written = Object.fromEntries([...empty, ...this.#stored.keys()].map((field) => [field, property[field]]));
    return this.#rebuild({ ...property, site_url }, empty);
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

  /**
   * The generated text from which the stored one differs at most by its price, which may have changed since. A hidden
   * price may be in texts that were generated while it was shown.
   */
  #asGenerated(field: SiteField, property: Property): string | undefined {
    const { prefix } = this.#masks.currency();
    const withoutPrice = (text: string): string =>
      text
        .split(prefix)
        .map((part, i) => (i ? part.replace(/^[\d.,]+/, '') : part))
        .join(prefix);
    return [true, property.site_publish_price]
      .map((site_publish_price) => this.#build(field, { ...property, site_publish_price }))
      .find((text) => withoutPrice(text) === withoutPrice(property[field]));
  }

  #build(field: SiteField, property: Property): string {
    if (field === 'site_url') return buildUrl(property, this.#base, this.#wording);
    return (field === 'site_title' ? buildSiteTitle : buildMetaDescription)(property, this.#wording);
  }
}
