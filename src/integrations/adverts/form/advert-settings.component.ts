/*
 * Gives the template the parent's field tree, so that input goes straight into the draft of the
 * form and no output is needed. The class itself only supplies choices and converts values for
 * display.
 */
import { Component, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { FieldValue } from '#widgets/fields/input-field.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SECTION_PARTS } from '../../form/section-parts';
import { type AdvertDraft, BY_EMAIL } from './advert-rules';

/** The agency's plans on a portal, and the portal's other fields. */
@Component({
  selector: 'advert-settings',
  imports: [OptionChipsComponent, SECTION_PARTS],
  templateUrl: './advert-settings.component.html',
  styleUrl: '../../form/section.css',
})
export class AdvertSettingsComponent {
  readonly draft = input.required<FieldTree<AdvertDraft>>();
  /** The portal allows an unlimited number of properties. */
  readonly offersUnlimited = input(false);
  readonly real_estate_id = input<string | null>(null);

  /**
   * Lets the template compare the portal with the one that works by e-mail address.
   */
  protected readonly byEmail = BY_EMAIL;
  protected readonly filters = ['all', 'rental', 'sale', 'vacation', 'launch'];
  /** Portals expect these values in Portuguese. */
  protected readonly choices = [
    { name: 'advert_better_position', value: 'Sim' },
    { name: 'no', value: 'Não' },
  ];

  /**
   * "Sim" gives `advert_better_position`. A value outside the list is shown as it is, and an empty
   * one gives null, so nothing is selected.
   */
  protected choiceOf(value: unknown): string | null {
    return this.choices.find((choice) => choice.value === value)?.name ?? (value ? String(value) : null);
  }

  /**
   * Changes the type only, for a field whose value type the input doesn't accept as declared. The
   * value isn't converted.
   */
  protected asText(field: FieldTree<unknown>): FieldTree<FieldValue> {
    return field as FieldTree<FieldValue>;
  }
}
