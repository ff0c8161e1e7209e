/*
 * Renders a group of radio buttons and emits the value of the one that the user picks. It stores
 * no choice itself: the marks follow `value`, so the parent has to pass the emitted value back in.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { RadioOption } from '#widgets/fields/radio-group.component';

/**
 * Shared by all instances, so that each takes a different number.
 */
let nextId = 0;

/** One filter criterion, with a row for each option. */
@Component({
  selector: 'filter-choice',
  imports: [TranslatePipe],
  template: `
    <h2 [id]="id">{{ label() }}</h2>
    @for (option of options(); track option.value) {
      @let isChosen = option.value === value();
      <label [class.type-selected]="isChosen">
        <input
          class="visually-hidden"
          type="radio"
          [name]="id"
          [checked]="isChosen"
          (change)="chosen.emit(option.value)"
        />
        @if (radios()) {
          <i class="icon" aria-hidden="true">{{ isChosen ? 'radio_button_checked' : 'radio_button_unchecked' }}</i>
        }
        <span>{{ option.name | translate }}</span>
        @if (isChosen && !radios()) {
          <i class="icon" aria-hidden="true">done</i>
        }
      </label>
    }
  `,
  styleUrl: './filter-choice.css',
  host: { role: 'radiogroup', '[attr.aria-labelledby]': 'id' },
})
export class FilterChoiceComponent<T> {
  /** A translated text. */
  readonly label = input.required<string>();
  /**
   * Values must differ, because rows are tracked by them and equal ones would all be marked.
   */
  readonly options = input.required<readonly RadioOption<T>[]>();
  /**
   * Compared with `===`: a copy of an option's object marks nothing.
   */
  readonly value = input.required<T>();
  /** Marks the options with radio signs instead of a check mark. */
  readonly radios = input(false, { transform: booleanAttribute });
  readonly chosen = output<T>();

  /**
   * Links the heading to the group and names its radio buttons. Groups with the same name in one
   * form would uncheck each other.
   */
  protected readonly id = `filter-choice-${nextId++}`;
}
