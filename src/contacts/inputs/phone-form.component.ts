/*
 * Edits phones as a list of `phone-input` rows over the `phones` model. The rows are derived from
 * the model, and each change, addition or removal writes a new array built from them back to it.
 */
import {
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  model,
  output,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PhoneEntry } from '#core/user/user-profile';
import { PhoneInputComponent } from '#widgets/fields/phone/phone-input.component';
import { focusNewField } from '#widgets/forms/focus-new-field';
import { homeCountry } from './home-country';

/** The phones of a contact. At least one row is always shown; empty rows aren't saved. */
@Component({
  selector: 'phone-form',
  imports: [PhoneInputComponent, TranslatePipe],
  template: `
    @if (displayTitle()) {
      <h3>{{ 'tellphone' | translate }}</h3>
    }
    @for (phone of rows(); track $index) {
      <phone-input
        [phone]="phone"
        [index]="$index"
        [additionalTypes]="additionalTypes()"
        [displayTypes]="displayTypes()"
        [required]="required()"
        (phoneChange)="change($index, $event)"
        (addPhone)="onAddPhone()"
        (removePhone)="onRemovePhone($event)"
        (blur)="onPhoneBlur($index)"
      />
    }
  `,
  styleUrl: './entry-rows.css',
})
export class PhoneFormComponent {
  readonly phones = model<readonly PhoneEntry[] | null | undefined>([]);
  readonly displayTitle = input(false, { transform: booleanAttribute });
  readonly displayTypes = input(false, { transform: booleanAttribute });
  readonly additionalTypes = input<readonly string[]>([]);
  /**
   * Applies to each row, not just the first.
   */
  readonly required = input(false, { transform: booleanAttribute });
  /** Emits the phone whose field loses the focus. */
  readonly blurred = output<PhoneEntry>({ alias: 'onBlur' });

  /**
   * Read once per component, so a later change of the agency's country doesn't reach its new rows.
   */
  readonly #blank: PhoneEntry = { ...homeCountry(), number: '', type: '' };
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  /**
   * A missing or empty list is shown as one blank row; the model stays as it is until the user
   * edits.
   */
  protected readonly rows = computed(() => (this.phones()?.length ? this.phones()! : [this.#blank]));

  protected change(index: number, phone: PhoneEntry | undefined): void {
    // An undefined phone is ignored, and the row keeps its last entry.
    if (phone) this.phones.set(this.rows().map((other, i) => (i === index ? phone : other)));
  }

  protected onAddPhone(): void {
    focusNewField(this.#host, this.#injector);
    // Each added row gets its own copy of the blank entry. With an empty model the first click
    // stores two rows: the one on display and the new one.
    this.phones.set([...this.rows(), { ...this.#blank }]);
  }

  protected onRemovePhone(index: number): void {
    this.phones.set(this.rows().toSpliced(index, 1));
  }

  protected onPhoneBlur(index: number): void {
    // Reads `rows`, not `phones`, so that leaving the untouched first row emits the blank entry
    // instead of undefined.
    this.blurred.emit(this.rows()[index]!);
  }
}
