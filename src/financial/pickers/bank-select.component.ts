/*
 * Lets the user search a list and mark one entry, which is returned only on confirmation. Choosing
 * a row just stores it in a signal; the select button closes the screen with it, and the cancel
 * button closes without a value.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { foldAccents } from '#core/texts/fold-accents';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { BankChoice } from '../names';
import { SearchedChoicesComponent } from './searched-choices.component';

/** Picks a bank, or an entry of a similar list, by name or number. */
@Component({
  selector: 'bank-select',
  imports: [PageHeaderComponent, SearchedChoicesComponent, TranslatePipe],
  template: `
    <page-header [title]="title() ?? 'bank' | translate" />
    <searched-choices
      [label]="title() ?? 'bank' | translate"
      [find]="find()"
      [selected]="[bankSelected()]"
      (chosen)="bankSelected.set($event)"
    />
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="save()">{{ 'select' | translate }}</button>
    </footer>
  `,
  styleUrl: './picker.css',
  styles: `
    :host {
      block-size: 560px;
    }
  `,
})
export class BankSelectComponent {
  readonly bankList = input.required<readonly BankChoice[]>();
  /** A translation key. */
  readonly title = input<string>();
  readonly screen = inject<Screen<BankChoice>>(Screen);

  readonly #texts = inject(TranslateUtils);
  protected readonly bankSelected = signal<BankChoice | undefined>(undefined);
  /**
   * Builds the texts once per list and hands out a search function over them. A new list gives a
   * new function, whose search starts from all rows.
   */
  readonly find = computed(() => {
    // Code and name are joined, so both can be searched: code '001' and name 'Example' give '001 -
    // Example'. Without a code the text is the name alone. The original object is kept as the
    // value, so the screen can close with it.
    const rows = this.bankList().map((value) => ({
      value,
      text: [value.code, this.#texts.translateKnown(value.name)].filter(Boolean).join(' - '),
    }));
    let shown = rows;
    // Searches within the rows on screen, until the search is emptied.
    return (search: string) => {
      // Both sides are folded the same way, so accents make no difference to the match.
      const wanted = foldAccents(search.trim());
      shown = wanted ? shown.filter(({ text }) => foldAccents(text).includes(wanted)) : rows;
      return shown;
    };
  });

  /**
   * Closes with undefined if no row was chosen.
   */
  protected save(): void {
    this.screen.close(this.bankSelected());
  }
}
