/*
 * Edits one link held in a two-way model. The handlers replace the link with a changed copy
 * through `set`, which also fixes its type, and the computed values and resources follow from the
 * new link. The features and the page's title are requested only when the link needs them. An
 * effect completes the search of a property link, also when the orders arrive after the link.
 */
import { booleanAttribute, Component, computed, effect, inject, input, model, signal, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { of } from 'rxjs';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { interests } from '#properties/inputs/filter/filter-options';
import { PropertyFeaturesService } from '#settings/property-features.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import type { PropertyOrderOption } from '../../settings/property-order';
import type { SiteContent } from '../../contents/site-content';
import type { SiteCustomLink, SiteLinkQueryParams, SiteLinkType } from '../site-menu';
import { SiteSettingsService } from '../../site-settings.service';
import { linkTypeOf, openedLink, siteModals } from './link-rules';
import { SiteFeaturesSelectionComponent } from './site-features-selection.component';
import { SiteNeighborhoodGroupsComponent } from './site-neighborhood-groups.component';
import { SitePropertyTypeOptionsComponent } from './site-property-type-options.component';

/**
 * Maps the translation key of each choice to the type that is stored. The keys' order here is also
 * their order in `types`.
 */
const TYPES: Record<string, SiteLinkType> = {
  site_link_property_filter: 'property_filter',
  site_link_page: 'page',
  site_link_modal: 'modal',
  site_link_url: 'url',
};

/**
 * Edits the link of a menu entry or a button. Values of other types are kept while the user tries another one. Hosts
 * call `check` and `linkFault` before saving, and store the `settledLink`.
 */
@Component({
  selector: 'site-custom-link-editor',
  imports: [
    ChosenChipsComponent,
    InputFieldComponent,
    OptionChipsComponent,
    SelectFieldComponent,
    SiteFeaturesSelectionComponent,
    SiteNeighborhoodGroupsComponent,
    SitePropertyTypeOptionsComponent,
    TranslatePipe,
  ],
  templateUrl: './site-custom-link-editor.component.html',
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 16px;
    }
    p {
      margin: 0;
    }
    .notice {
      padding: 10px 12px;
      border-radius: var(--corner);
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    [role='alert'] {
      color: var(--danger);
    }
    .button {
      justify-self: start;
    }
    chosen-chips {
      margin: 0;
    }
  `,
})
export class SiteCustomLinkEditorComponent {
  readonly siteCustomLink = model.required<SiteCustomLink>();
  readonly propertyOrder = input<readonly PropertyOrderOption[]>([]);
  /** For the link of a button: also explains where the button will be. */
  readonly customButton = input(false, { transform: booleanAttribute });

  readonly #navigation = inject(Navigation);
  readonly #pages = inject(SiteSettingsService);
  readonly #catalogue = inject(PropertyFeaturesService);
  /**
   * The page last chosen in the picker, kept so that its title needs no request.
   */
  readonly #picked = signal<SiteContent | undefined>(undefined);
  /**
   * Undefined while the neighborhood selection isn't rendered; `check` then has nothing to object
   * to.
   */
  private readonly neighborhoods = viewChild(SiteNeighborhoodGroupsComponent);

  protected readonly types = Object.keys(TYPES);
  protected readonly availabilities = ['all', ...interests];
  protected readonly modals = ['none', ...siteModals];
  protected readonly type = computed(() => linkTypeOf(this.siteCustomLink()));
  protected readonly features = rxResource({
    // Undefined parameters keep a resource idle, so the features aren't requested for other types
    // of links.
    params: () => this.type() === 'property_filter' || undefined,
    stream: () => this.#catalogue.getPropertiesFeatures(),
  });
  /**
   * Null becomes undefined, so that no page is requested while none is chosen.
   */
  protected readonly contentId = computed(() => this.siteCustomLink().content_id ?? undefined);
  readonly #page = rxResource({
    params: this.contentId,
    // The ids are compared because the picked page outlives its link. If page 4 was picked and the
    // link now holds 7, page 7 is requested.
    stream: ({ params }) => (this.#picked()?.db_id === params ? of(this.#picked()) : this.#pages.getContent(params)),
  });
  /**
   * Empty while the page is loading or if it couldn't be loaded.
   */
  protected readonly contentTitle = computed(() => (this.#page.hasValue() ? this.#page.value().title : ''));

  constructor() {
    // This effect reads the signal that it writes. It comes to rest because `openedLink` returns
    // the same object once nothing is missing, and setting an identical object triggers nothing. A
    // copy returned each time would make it run forever.
    effect(() => this.siteCustomLink.set(openedLink(this.siteCustomLink(), this.propertyOrder())));
  }

  /** Returns false if a neighborhood was typed but not chosen, and asks the user to choose one. */
  check(): boolean {
    return this.neighborhoods()?.place().check() ?? true;
  }

  /**
   * The changes come last, so a type among them wins over the derived one. Without a stored type,
   * a link with only a url would turn into a property filter once that url is emptied.
   */
  protected set(changes: Partial<SiteCustomLink>): void {
    // Store the type, because emptying a field would otherwise change it.
    this.siteCustomLink.update((link) => ({ ...link, link_type: linkTypeOf(link), ...changes }));
  }

  protected setType(name: unknown): void {
    this.set({ link_type: TYPES[name as string]! });
  }

  /**
   * Merges into the current search, because `set` replaces `query_params` as a whole and would
   * lose the other criteria.
   */
  protected setQuery(changes: SiteLinkQueryParams): void {
    this.set({ query_params: { ...this.siteCustomLink().query_params, ...changes } });
  }

  protected async selectContent(): Promise<void> {
    const { SitePagePickerComponent } = await import('./site-page-picker.component');
    const page = await this.#navigation.openModal(SitePagePickerComponent, {}, SMALL);
    // Closing the picker without a choice leaves the link as it was.
    if (!page) return;
    this.#picked.set(page);
    this.set({ content_id: page.db_id });
  }

  /**
   * The link keeps the type "page", so `linkFault` reports the missing page until another is
   * chosen.
   */
  protected removeContentSelected(): void {
    this.set({ content_id: null });
  }
}
