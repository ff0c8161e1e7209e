import { booleanAttribute, Component, computed, inject, input, model, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { InputAutocompleteComponent } from '#widgets/fields/input-autocomplete.component';

/** Any number of a list's entries, each found by its first letters. */
@Component({
  selector: 'pick-many',
  imports: [InputAutocompleteComponent, TranslatePipe],
  template: `
    <input-autocomplete
      showAllItemsOnFocus
      arrowDropdown
      [label]="label()"
      [dataSource]="remaining()"
      [(value)]="typed"
      (valueSelected)="add($event.value)"
      (customSelected)="typed.set('')"
    />
    @if (chosen().length) {
      <ul>
        @for (entry of chosen(); track entry) {
          <li>
            {{ nameOf(entry) }}
            <button
              type="button"
              [attr.aria-label]="('remove' | translate) + ' ' + nameOf(entry)"
              (click)="remove(entry)"
            >
              <i class="icon" aria-hidden="true">close</i>
            </button>
          </li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    ul {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      margin: 8px 0 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
      min-block-size: 28px;
      padding-inline-start: 12px;
      border-radius: 14px;
      background: var(--chip);
      color: var(--brand);
      font-weight: 550;
      font-size: 13px;
    }
    button {
      display: grid;
      place-items: center;
      inline-size: 32px;
      block-size: 28px;
    }
    .icon {
      font-size: 16px;
    }
  `,
})
export class PickManyComponent {
  readonly options = input.required<readonly string[]>();
  readonly chosen = model.required<readonly string[]>();
  /** Already in the user's language. */
  readonly label = input.required<string>();
  /** The entries are translation keys, not the agency's own words. */
  readonly translated = input(false, { transform: booleanAttribute });

  readonly #texts = inject(TranslateUtils);
  protected readonly typed = signal<string | null>('');
  protected readonly remaining = computed(() =>
    this.options()
      .filter((option) => !this.chosen().includes(option))
      .map((value) => ({ value, display_value: value })),
  );

  protected nameOf(entry: string): string {
    return this.translated() ? this.#texts.getTranslation(entry) : entry;
  }

  protected add(entry: string): void {
    this.chosen.update((chosen) => [...chosen, entry]);
    this.typed.set('');
  }

  protected remove(entry: string): void {
    this.chosen.update((chosen) => chosen.filter((other) => other !== entry));
  }
}
