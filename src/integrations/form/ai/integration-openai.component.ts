/*
 * Shows one picker per text slot and writes the chosen template's title and key into that slot of
 * the form. The templates are read once when the component starts and handed to the picker modal
 * along with the current user's profile. After every visit to the picker they are read again.
 * Removing a choice empties the slot, so the form tree keeps its shape and the labels can go on
 * reading the name.
 */
import { Component, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import type { FieldTree } from '@angular/forms/signals';
import { map } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { TextTemplateService } from '#mail/text-template.service';
import type { OpenAi } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/**
 * Each name serves both as a key of the `OpenAi` entry and as the end of a translation key:
 * 'template_site_title' is labelled by 'openai_template_site_title'. A new slot needs both.
 */
const SLOTS = [
  'template_description',
  'template_site_description',
  'template_site_title',
  'template_site_meta_description',
] as const;
type Slot = (typeof SLOTS)[number];

/** Chooses a template for each of a property's texts. */
@Component({
  selector: 'integration-openai',
  imports: [SECTION_PARTS],
  template: `
    <form-section heading="openai_templates">
      <p>{{ 'openai_templates_description' | translate }}</p>
      @for (slot of slots; track slot) {
        <picked-field
          [label]="'openai_' + slot | translate"
          [text]="openai()[slot].name().value()"
          [loading]="openaiTextTemplates.status() === 'loading'"
          [removable]="formDisabled()"
          [holds]="openai()[slot]"
          (pick)="showOpenAITextTemplates(slot)"
          (remove)="removeTemplateSelected(slot)"
        />
      }
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationOpenaiComponent {
  readonly openai = input.required<FieldTree<OpenAi>>();
  /** Despite its name, true lets the user change the settings. */
  readonly formDisabled = input(false);

  readonly #navigation = inject(Navigation);
  readonly #templates = inject(TextTemplateService);
  readonly #user = inject(CurrentUserService).user;
  protected readonly slots = SLOTS;
  /** The user's own text templates, followed by those that colleagues share. */
  protected readonly openaiTextTemplates = rxResource({
    // Reads no signals, so it runs again on `reload` alone. A reload has the status 'reloading'
    // rather than 'loading', so the fields don't show as loading again after the picker closes.
    stream: () =>
      this.#templates
        .getTextTemplates('', null, 'ai')
        .pipe(map(({ text_templates: { ai } }) => (ai ? [...ai.templates, ...ai.shared_templates] : []))),
  });

  protected async showOpenAITextTemplates(slot: Slot): Promise<void> {
    // Reading the value of a resource that has failed throws, so check first. The picker then
    // opens with an empty list, from which the user can still reach the template settings.
    const openaiTemplates = this.openaiTextTemplates.hasValue() ? this.openaiTextTemplates.value() : [];
    const style = 'popover-openai-templates';
    const chosen = await this.#navigation.openModal(
      'AiTextTemplatesComponent',
      { openaiTemplates, user: this.#user()?.profile },
      { style },
    );
    // Closing the picker without a choice leaves the slot as it was. The title is copied into the
    // entry, so the field can show it without looking the template up.
    if (chosen)
      this.openai()
        [slot]()
        .value.set({ name: chosen.title, db_key: chosen.db_id ?? '' });
    // The user may have created templates from the picker.
    this.openaiTextTemplates.reload();
  }

  protected removeTemplateSelected(slot: Slot): void {
    // Writes empty strings instead of null, because the template reads `name()` of every slot.
    this.openai()[slot]().value.set({ name: '', db_key: '' });
  }
}
