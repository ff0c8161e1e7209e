/*
 * Lets the user pick one of three backgrounds from a popover menu and shows a sketch of the
 * current one. The choice is written into the propertyDetails model, and propertyDetailEdit then
 * tells the host that an edit was made. Nothing is stored here.
 */
import { Component, inject, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { SitePropertyDetails } from './site-property-details';
import { SiteSketchComponent } from './drawings/site-sketch.component';

/**
 * The constant types keep each value a literal, so it can be assigned to the details without a
 * cast. The names are translation keys, the same ones the template builds for the button. The
 * values are also the keys of the sketches.
 */
const BACKGROUNDS = (['full', 'partial', 'none'] as const).map((value) => ({
  name: `site_details_${value}`,
  value,
  enabled: true,
}));

/** Edits the look of the page of a single property. */
@Component({
  selector: 'property-details-site-page',
  imports: [FormSectionComponent, SiteSketchComponent, TranslatePipe],
  template: `
    @let background = propertyDetails().property_details_background;
    <form-section heading="site_details_background">
      <p>{{ 'site_details_hint' | translate }}</p>
      <button type="button" class="button" aria-haspopup="menu" (click)="selectBackgroundType($event)">
        {{ 'site_details_' + background | translate }}
        <i class="icon" aria-hidden="true">arrow_drop_down</i>
      </button>
      <site-sketch class="framed" [of]="background" />
    </form-section>
  `,
  styles: `
    :host {
      display: block;
      max-inline-size: 640px;
      margin-inline: auto;
    }
    p {
      margin: -8px 0 0;
      color: var(--ink-second);
    }
    .button {
      justify-content: space-between;
    }
  `,
})
export class PropertyDetailsSitePageComponent {
  readonly propertyDetails = model.required<SitePropertyDetails>();
  readonly propertyDetailEdit = output<void>();
  readonly #navigation = inject(Navigation);

  protected async selectBackgroundType(event: Event): Promise<void> {
    const options = { event, style: 'popover-default' };
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items: BACKGROUNDS }, options);
    // The menu's answer is matched by name to get back the typed entry. If no item comes back,
    // nothing matches, and the details stay as they are.
    const chosen = BACKGROUNDS.find(({ name }) => name === item?.name);
    if (!chosen) return;
    // Copies the details, so the other settings are kept. The model is updated first, so that the
    // new value is in place when the edit is announced.
    this.propertyDetails.update((details) => ({ ...details, property_details_background: chosen.value }));
    this.propertyDetailEdit.emit();
  }
}
