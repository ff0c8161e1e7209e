/*
 * Shows the chosen options of a server list as one line of text and opens a dialog to change them.
 * The text is derived from `chosen` and the loaded options, so it follows both. `choose` passes
 * the same options to `ChecksComponent` and stores the references it returns, which updates the
 * text in turn.
 */
import { booleanAttribute, Component, computed, inject, input, model, type ResourceRef } from '@angular/core';
import type { ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { type CheckOption, ChecksComponent } from './checks.component';

/** "A", "A and B", "A, B and C". */
export function joinNames(names: readonly string[], and: string): string {
  // Three names give "A, B and C": all but the last are joined by commas, then the last follows.
  // An empty list gives an empty text.
  return names.length > 1 ? `${names.slice(0, -1).join(', ')} ${and} ${names.at(-1)}` : (names[0] ?? '');
}

/** A field for several choices from a list of the server. They are ticked in a dialog. */
@Component({
  selector: 'checks-field',
  imports: [PickFieldComponent, TranslatePipe],
  template: `
    <pick-field
      [label]="label() | translate"
      [value]="text()"
      [helperText]="helperText()"
      [required]="required()"
      [errors]="errors()"
      [busy]="options().isLoading()"
      (pick)="choose()"
    />
  `,
  styles: ':host { display: block }',
})
export class ChecksFieldComponent {
  readonly options = input.required<ResourceRef<CheckOption[] | undefined>>();
  /** Null until the user chooses. */
  readonly chosen = model.required<readonly string[] | null>();
  /** Translation keys. `noneText` describes an empty selection. */
  readonly label = input.required<string>();
  readonly noneText = input('');
  /** Already in the user's language. */
  readonly helperText = input('');
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  /**
   * Undefined while there is no list. `hasValue` is asked first because reading the value of a
   * failed resource throws.
   */
  readonly #known = computed(() => (this.options().hasValue() ? this.options().value() : undefined));
  protected readonly text = computed(() => {
    const chosen = this.chosen();
    // An empty selection is an answer and gets its own text, whereas null shows nothing.
    if (chosen?.length === 0) return this.#texts.getTranslation(this.noneText());
    // The names follow the order of the list, not that of the choice. References that the list
    // doesn't contain are left out.
    const names = this.#known()?.flatMap(({ name, reference }) => (chosen?.includes(reference) ? [name] : []));
    return joinNames(names ?? [], this.#texts.getTranslation('and'));
  });

  protected async choose(): Promise<void> {
    const options = this.#known();
    // Without a list there is nothing to tick, so a click loads it again and shows an error
    // instead of the dialog.
    if (!options) {
      this.options().reload();
      return this.#notices.error('list_load_error');
    }
    const params = { heading: this.label(), options, chosen: this.chosen() ?? [] };
    const chosen = await this.#navigation.openModal(ChecksComponent, params, { style: 'modal-question' });
    // An empty array is truthy, so unticking everything is stored. A dialog that closes without a
    // result leaves the choice unchanged.
    if (chosen) this.chosen.set(chosen);
  }
}
