import { Component, computed, inject, input, signal } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { isValidDbId } from '../../property';
import { missingForOnlineRental } from '../../property-validation';
import type { PropertyForm } from '../property-form-rules';
import { AiButtonComponent } from './ai-button.component';
import type { AiField } from './ai-written';
import { META_DESCRIPTION_LENGTH, TITLE_LENGTH } from './automatic-texts';
import { MarkupTextComponent } from './markup-text.component';
import { SearchEngineFields } from './search-engine-fields.service';

/** The property's publication on the agency's site, and its texts for search engines. */
@Component({
  selector: 'property-site-form',
  imports: [
    AiButtonComponent,
    FormField,
    FormSectionComponent,
    InputFieldComponent,
    InputTextareaComponent,
    MarkupTextComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './property-site-form.component.html',
})
export class PropertySiteFormComponent {
  readonly property = input.required<PropertyForm>();
  /** Whether the agency rents online. */
  readonly rentsOnline = input(false);

  readonly #siteTexts = inject(SearchEngineFields);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  protected readonly lengths = { title: TITLE_LENGTH, metaDescription: META_DESCRIPTION_LENGTH };
  protected readonly record = computed(() => this.property()().value());
  protected readonly isKnown = computed(() => isValidDbId(this.record().db_id));
  /** The editable part of the address while its field has the focus, otherwise undefined. */
  protected readonly path = signal<string | undefined>(undefined);

  protected checkFieldsChatGPT(field: AiField): boolean {
    return this.#siteTexts.checkFieldsChatGPT(field, this.record());
  }

  protected enterUrlField(): void {
    this.path.set(this.#siteTexts.editablePath(this.record()));
  }

  protected onBlurUrlField(): void {
    const typed = this.path();
    this.path.set(undefined);
    // Change the address only if the user has edited it: there may be links to it.
    if (typed !== undefined && typed !== this.#siteTexts.editablePath(this.record()))
      this.property()().value.update((property) => this.#siteTexts.withTypedPath(property, typed));
  }

  /** Says at once what renting online still needs, which the save would refuse. */
  protected async addPropertyInfo(switchedOn: boolean): Promise<void> {
    const missing = missingForOnlineRental(this.record()).map((key) => this.#texts.getTranslation(key));
    if (!switchedOn || !missing.length) return;
    const subtitle = this.#texts.getTranslation('property_info_missing_subtitle');
    await this.#dialogs.alert('property_info_missing_title', `${subtitle} ${missing.join(', ')}.`);
  }
}
