/*
 * Edits e-mail addresses as one field per row, with the `emails` model as the only store. The rows
 * on display are derived from the model, and each edit, addition or removal writes a new array
 * built from those rows back to it. Blur and picture requests change no address; they are reported
 * to the parent component by index.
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
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { focusNewField } from '#widgets/forms/focus-new-field';

/** The e-mail addresses of a contact. At least one row is always shown; empty rows aren't saved. */
@Component({
  selector: 'email-input',
  imports: [InputFieldComponent, TranslatePipe],
  template: `
    @if (displayTitle()) {
      <h3>{{ 'email' | translate }}</h3>
    }
    @for (email of rows(); track customTrackBy($index)) {
      <div class="row">
        <input-field
          type="email"
          validation="email"
          autocomplete="off"
          [label]="'email' | translate"
          [required]="required() && $first"
          [value]="email"
          (valueChange)="change($index, $event)"
          (blur)="onBlur($index)"
        >
          @if (showProfilePictureButton() && email) {
            <button
              type="button"
              class="icon-button"
              [title]="buttonTooltipMessage() | translate"
              [attr.aria-label]="buttonTooltipMessage() | translate"
              (click)="searchProfileImage($index)"
            >
              @if (showLoading() && $index === searched()) {
                <i class="icon turning" aria-hidden="true">autorenew</i>
              } @else {
                <img src="assets/images/profile_picture.svg" alt="" width="22" height="22" />
              }
            </button>
          }
        </input-field>
        @if ($first) {
          <button type="button" class="icon-button" [attr.aria-label]="'add_email' | translate" (click)="addEmail()">
            <i class="icon" aria-hidden="true">add_circle_outline</i>
          </button>
        } @else {
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'remove_email' | translate"
            (click)="removeEmail($index)"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        }
      </div>
    }
  `,
  styleUrl: './entry-rows.css',
})
export class EmailInputComponent {
  readonly emails = model<readonly string[] | null | undefined>([]);
  readonly displayTitle = input(false, { transform: booleanAttribute });
  /**
   * Applies to the first row only; added rows may stay empty.
   */
  readonly required = input(false, { transform: booleanAttribute });
  /** Whether a picture search is running. */
  readonly showLoading = input(false);
  /**
   * The button also needs a non-empty address in its row.
   */
  readonly showProfilePictureButton = input(false);
  /** A translation key. */
  readonly buttonTooltipMessage = input('');
  /** Emits the index of the address whose field loses the focus. */
  readonly blurred = output<number>({ alias: 'blur' });
  /** Emits the index of the address whose picture the user wants. */
  readonly onSearch = output<number>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  /**
   * Null, undefined and an empty list become one empty row, without writing to the model. The
   * methods below start from `rows`, not `emails`: in an empty model, typing in row 0 maps [''] to
   * the typed text, whereas mapping `emails` would lose it.
   */
  protected readonly rows = computed(() => (this.emails()?.length ? this.emails()! : ['']));
  /**
   * The row whose picture was last asked for, -1 before that. Just this row's icon turns while
   * `showLoading` is true.
   */
  protected readonly searched = signal(-1);

  protected change(index: number, email: FieldValue): void {
    // A null or undefined field value is stored as an empty string.
    this.emails.set(this.rows().map((other, i) => (i === index ? String(email ?? '') : other)));
  }

  protected addEmail(): void {
    focusNewField(this.#host, this.#injector);
    // With an empty model the first click stores two rows, ['', '']: the one already shown and the
    // new one.
    this.emails.set([...this.rows(), '']);
  }

  protected removeEmail(index: number): void {
    // `toSpliced` returns a copy, so the model gets a new array and notifies its readers.
    this.emails.set(this.rows().toSpliced(index, 1));
  }

  protected onBlur(index: number): void {
    this.blurred.emit(index);
  }

  protected searchProfileImage(index: number): void {
    // Set before the event, so that the row is already marked when a handler turns `showLoading`
    // on.
    this.searched.set(index);
    this.onSearch.emit(index);
  }

  /** Track rows by index: tracking by value would recreate the input at every key. */
  protected customTrackBy(index: number): number {
    return index;
  }
}
