/*
 * Draws each option as a visually hidden radio button or checkbox inside a label, so the browser
 * supplies keyboard handling and grouping. The state lives in `value`: `chosen` turns it into a
 * list, `shown` joins that list with the options, and `choose` writes the next value back. Errors
 * stay hidden until the field is touched or the host gets an `invalid` event.
 */
import { booleanAttribute, Component, computed, input, model, output, signal } from '@angular/core';
import type { FormValueControl, ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { TextCasePipe } from '#core/pipes/text-case.pipe';
import type { TextCase } from '#core/texts/text-case';

/**
 * Shared by all instances, so each gets its own id. The id ties the label and the help text to the
 * inputs, and names the radio group when no other name is given, which keeps two unnamed groups
 * apart.
 */
let nextId = 0;

/** Chooses one of a few visible options, or several with `multiple`. */
@Component({
  selector: 'option-chips',
  imports: [TextCasePipe, TranslatePipe],
  template: `
    <span class="label" [id]="id + '-label'">{{ label() }}{{ required() ? ' *' : '' }}</span>
    <div class="chips">
      @for (option of shown(); track option) {
        <label>
          <input
            #native
            class="visually-hidden"
            [type]="multiple() ? 'checkbox' : 'radio'"
            [name]="controlName() || name() || id"
            [value]="option"
            [disabled]="disabled()"
            [checked]="chosen().includes(option)"
            [attr.aria-describedby]="message() ? id + '-help' : null"
            (change)="choose(option, native.checked)"
            (blur)="touch.emit()"
          />
          {{ (translated() ? (option | translate) : option) | textCase: textCase() }}
        </label>
      }
    </div>
    @if (message(); as key) {
      <p class="mdc-text-field-helper-text mdc-text-field-helper-text--validation-msg" [id]="id + '-help'">
        {{ key | translate }}
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .label {
      display: block;
      margin-block-end: 6px;
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    .chips {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    label {
      position: relative;
      display: inline-flex;
      align-items: center;
      min-block-size: var(--button);
      padding: 4px 14px;
      border: 1px solid var(--line);
      border-radius: calc(var(--button) / 2);
      background: var(--card);
      cursor: pointer;
    }
    label:hover {
      background: var(--field);
    }
    label:has(:checked) {
      border-color: var(--brand);
      background: var(--brand);
      color: var(--on-brand);
    }
    label:has(:focus-visible) {
      outline: 2px solid var(--brand-second);
      outline-offset: 2px;
    }
    .mdc-text-field-helper-text {
      margin-inline: 0;
    }
  `,
  host: {
    '[attr.role]': 'multiple() ? "group" : "radiogroup"',
    '[attr.aria-labelledby]': 'id + "-label"',
    '[attr.aria-required]': 'multiple() ? null : required()',
    '[attr.aria-invalid]': 'multiple() ? null : showsError()',
    // `showFirstMistake` looks for this class.
    '[class.mdc-text-field--invalid]': 'showsError()',
    '(invalid)': 'revealed.set(true)',
  },
})
export class OptionChipsComponent implements FormValueControl<string | string[] | null> {
  /**
   * A string for a single choice, an array with `multiple`; null when nothing is chosen.
   */
  readonly value = model<string | string[] | null>(null);
  readonly options = input.required<readonly string[]>();
  readonly multiple = input(false, { transform: booleanAttribute });
  /** The options are translation keys, not texts of the agency. */
  readonly translated = input(false, { transform: booleanAttribute });
  readonly textCase = input<TextCase>('');
  /** Already in the user's language. */
  readonly label = input('');
  readonly name = input('');
  /** See `TextFieldBase`. */
  readonly controlName = input('');
  readonly required = input(false);
  readonly disabled = input(false);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output<void>();

  protected readonly id = `options-${nextId++}`;
  /**
   * Set by an `invalid` event on the host and not reset here, so from then on errors show without
   * a touch.
   */
  protected readonly revealed = signal(false);
  /**
   * Gives one shape for all values: null becomes [], 'a' becomes ['a'], and ['a', '', 'b'] becomes
   * ['a', 'b'].
   */
  protected readonly chosen = computed(() => [this.value() ?? []].flat().filter(Boolean));
  /** Includes chosen options that are no longer offered. */
  protected readonly shown = computed(() => [...new Set([...this.options(), ...this.chosen()])]);
  protected readonly showsError = computed(() => this.errors().length > 0 && (this.touched() || this.revealed()));
  /**
   * Shows the first error only. An error without a message counts as a missing value.
   */
  protected readonly message = computed(() =>
    this.showsError() ? (this.errors()[0]!.message ?? 'field_required') : '',
  );

  /**
   * Keeps the order of `shown`, not of the clicks: with options a, b, c and the value ['c'],
   * ticking a first gives ['c', 'a'] and is then stored as ['a', 'c'].
   */
  protected choose(option: string, wanted: boolean): void {
    // A radio button fires `change` only when it becomes checked, so `wanted` doesn't matter here.
    if (!this.multiple()) return this.value.set(option);
    const others = this.chosen().filter((one) => one !== option);
    const chosen = wanted ? [...others, option] : others;
    // A chosen option that is no longer offered survives changes to others, but once unticked it
    // leaves `shown` and can't be chosen again.
    this.value.set(this.shown().filter((one) => chosen.includes(one)));
  }
}
