import { Component, input, model, signal } from '@angular/core';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption, OptionSearch } from '#widgets/fields/suggestions/option-finder';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';

/** A list of names, chosen from search results or added as typed. */
@Component({
  selector: 'name-list',
  imports: [ChosenChipsComponent, InputAutocompleteComponent],
  template: `
    <input-autocomplete
      activeScroll
      several
      [name]="name()"
      [label]="label()"
      [dataSource]="search()"
      [minChars]="minChars()"
      [maxNumList]="maxNumList()"
      [(value)]="typed"
      (valueSelected)="add($event.value)"
      (customSelected)="add($event)"
    />
    <chosen-chips [names]="names()" (removed)="names.set(names().toSpliced($event, 1))" />
  `,
})
export class NameListComponent {
  readonly names = model.required<string[]>();
  readonly search = input.required<OptionSearch<AutocompleteOption>>();
  readonly name = input.required<string>();
  /** A translated text. */
  readonly label = input.required<string>();
  readonly minChars = input(3);
  readonly maxNumList = input(5);

  protected readonly typed = signal<string | null>('');

  protected add(name: string): void {
    this.names.update((names) => [...new Set([...names, name])]);
  }
}
