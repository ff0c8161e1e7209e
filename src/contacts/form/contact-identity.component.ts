/*
 * Draws the top card of a contact form. One signal lists the configurable fields of the contact's
 * form tree, and two more pick the trade names and the gender out of that list. The template binds
 * its inputs straight to the tree nodes, so what a user types lands in the record behind the form
 * without any output of this component. The picture takes another way: the picker reports it as an
 * event, and a method writes it into the record.
 */
import { Component, computed, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { choicesOf } from '#core/fields/field-input';
import type { CustomField } from '#core/fields/custom-field';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { ImagePickerComponent } from '#widgets/pictures/image-picker.component';
import { type ContactForm, formFields } from './contact-rules';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { NameFieldsComponent } from './fields/name-fields.component';

/** Picture, names and gender of the contact. */
@Component({
  selector: 'contact-identity',
  imports: [
    FormField,
    ImagePickerComponent,
    InputFieldComponent,
    NameFieldsComponent,
    OptionChipsComponent,
    TranslatePipe,
  ],
  template: `
    <image-picker
      [image]="contact().profile_image_url().value()"
      [imageRounded]="true"
      (afterGetImage)="setPicture($event)"
    />
    <div class="names">
      <name-fields [contact]="contact()" />
      @for (field of tradeNames(); track field) {
        <input-field
          [controlName]="'item' + field().value().field_id"
          [label]="field().value().name | translate"
          [formField]="$any(field.value)"
        />
      }
    </div>
    @for (field of genders(); track field) {
      <option-chips
        class="contact-gender"
        controlName="gender"
        [label]="field().value().name | translate"
        [options]="choicesOf(field().value())"
        [formField]="$any(field.value)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: 16px;
      padding: 16px;
    }
    image-picker {
      align-self: start;
    }
    .names {
      display: grid;
      align-content: start;
      gap: 12px;
      /* Vertically centered with the picture. */
      padding-block-start: 22px;
    }
    .contact-gender {
      grid-column: 2;
    }
    @media (max-width: 719px) {
      :host {
        grid-template-columns: 1fr;
      }
      image-picker {
        justify-self: center;
      }
      .names {
        padding: 0;
      }
      .contact-gender {
        grid-column: 1;
      }
    }
  `,
  host: { class: 'card' },
})
export class ContactIdentityComponent {
  readonly contact = input.required<ContactForm>();
  protected readonly choicesOf = choicesOf;

  /**
   * Reads the values of the field groups, so it runs again when they are loaded or edited. While
   * the contact has no groups the list is empty, and neither loop of the template draws anything.
   */
  readonly #fields = computed(() => formFields(this.contact()));
  protected readonly tradeNames = computed(() =>
    this.#where(({ configuration }) => configuration.typevalue === 'tradingname'),
  );
  /**
   * Matches the id of the field itself, whereas trade names match by their configured type and may
   * have different ids.
   */
  protected readonly genders = computed(() => this.#where(({ field_id }) => field_id === 'gender'));

  /**
   * Sets both properties in one update so that they can't differ: the picker shows
   * `profile_image_url`, and `profile_image` gets the same text. Null clears both.
   */
  protected setPicture(picture: string | null): void {
    this.contact()().value.update((record) => ({ ...record, profile_image: picture, profile_image_url: picture }));
  }

  #where(fits: (field: CustomField) => boolean): FieldTree<CustomField>[] {
    return this.#fields().filter((field) => fits(field().value()));
  }
}
