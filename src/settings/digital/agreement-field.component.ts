/*
 * Shows the title of the chosen agreement and lets the user pick, open, write or clear it. Picking
 * and writing each open a modal, and both results go through `#take`, which updates the two-way
 * `agreement` model. The parent therefore sees a change only once a template with an id has come
 * back.
 */
import { Component, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { AgreementChoice } from '#core/agency/agency-parameters';
import { LARGE, LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { pickFromGroup, type TextTemplate, TextTemplatePageStateEnum } from '#mail/text-template';
import { InputIconComponent } from '#widgets/fields/input-icon.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';

/**
 * Shared by the picker and the form, so both work in the same group of templates.
 */
const GROUP = 'digital_real_estate';

/** The text template for an agreement. */
@Component({
  selector: 'agreement-field',
  imports: [InputIconComponent, PickFieldComponent, TranslatePipe],
  template: `
    @let name = label() | translate;
    <pick-field
      [label]="name"
      [value]="agreement()?.title ?? ''"
      [required]="required()"
      [disabled]="readOnly()"
      (pick)="choose()"
    >
      @if (!readOnly()) {
        @if (opens()) {
          @let action = (agreement() ? 'agreement_open' : 'agreement_write') | translate;
          <input-icon leading clickable [title]="action" [attr.aria-label]="action" (click)="openTemplate()">{{
            agreement() ? 'link' : 'note_add'
          }}</input-icon>
        }
        @if (agreement() && !required()) {
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'clear' | translate"
            (click)="agreement.set(null)"
          >
            <i class="icon" aria-hidden="true">close</i>
          </button>
        }
      }
    </pick-field>
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
    /* Its target reaches over the text. */
    input-icon {
      z-index: 1;
    }
  `,
})
export class AgreementFieldComponent {
  /**
   * Null means that no agreement is chosen.
   */
  readonly agreement = model.required<AgreementChoice | null>();
  /** A translation key. */
  readonly label = input.required<string>();
  /**
   * Also hides the clear button, so a required agreement can be replaced but not emptied here.
   */
  readonly required = input(false);
  /**
   * Hides the open and clear buttons as well as disabling the field.
   */
  readonly readOnly = input(false);
  /** Shows an icon that opens the chosen template, or writes a new one. */
  readonly opens = input(false);

  readonly #navigation = inject(Navigation);

  protected async choose(): Promise<void> {
    this.#take(await this.#navigation.openModal('settings/text-templates', pickFromGroup(GROUP), LARGE));
  }

  protected async openTemplate(): Promise<void> {
    // Decides the mode: with an id the form edits that template, without one it creates a new
    // template.
    const text_template_id = this.agreement()?.text_template_key;
    const { Edit, Create } = TextTemplatePageStateEnum;
    const params = { group_name: GROUP, page_state: text_template_id ? Edit : Create, text_template_id } as const;
    this.#take(await this.#navigation.openModal('TextTemplateFormComponent', params, LARGE_FORM));
  }

  /**
   * A modal closed without a result gives undefined, and the earlier choice stays. Only the id and
   * title are kept; after an edit this also brings in a changed title.
   */
  #take(template: TextTemplate | undefined): void {
    if (template?.db_id) this.agreement.set({ text_template_key: template.db_id, title: template.title });
  }
}
