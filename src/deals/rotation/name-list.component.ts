/*
 * Collects names in a list, each picked from suggestions or typed freely. Every search passes
 * through find, which remembers the results with the text that led to them. When the user confirms
 * a typed text, addTyped uses that memory to decide whether it means one result, stands as typed
 * or is unclear. An unclear text goes back into the field with an error.
 */
import { Component, computed, input, model, signal } from '@angular/core';
import { from, map, tap } from 'rxjs';
import { foldAccents } from '#core/texts/fold-accents';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption, OptionSearch } from '#widgets/fields/suggestions/option-finder';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';

/**
 * A list of names, chosen from search results. A typed part of a name stands for the only result that begins with it, or
 * at least contains it. Names without results are added as typed.
 */
@Component({
  selector: 'name-list',
  imports: [ChosenChipsComponent, InputAutocompleteComponent],
  template: `
    <input-autocomplete
      activeScroll
      several
      [name]="name()"
      [label]="label()"
      [dataSource]="find"
      [errors]="errors()"
      [minChars]="minChars()"
      [maxNumList]="maxNumList()"
      [(value)]="typed"
      (valueSelected)="add($event.value)"
      (customSelected)="addTyped($event)"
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
  /**
   * The latest results and the text they belong to. The two are set together, so that addTyped can
   * tell whether they fit.
   */
  readonly #found = signal<{ text: string; names: string[] }>({ text: '', names: [] });
  readonly #ambiguous = signal('');
  /**
   * Bound to the exact text that was unclear, so the error disappears as soon as the user edits
   * it.
   */
  protected readonly errors = computed(() =>
    this.typed() && this.typed() === this.#ambiguous() ? [{ kind: 'unclear', message: 'rotation_name_unclear' }] : [],
  );
  protected readonly find: OptionSearch<AutocompleteOption> = (text) =>
    from(this.search()(text)).pipe(
      map((options) => [...options]),
      tap((options) => this.#found.set({ text, names: options.map(({ value }) => value) })),
    );

  protected addTyped(typed: string): void {
    const { text, names } = this.#found();
    const wanted = foldAccents(typed);
    // Results of another text are ignored. If "Centro" is confirmed while the results are still
    // those of "Cen", it is added as typed.
    const all = text === typed ? names : [];
    const beginning = all.filter((name) => foldAccents(name).startsWith(wanted));
    const found = beginning.length ? beginning : all;
    // "Centro" without its city means that neighborhood in all cities.
    const isWhole = found.some((name) => foldAccents(name.split(',')[0]!) === wanted);
    // One match is added in full, so "cent" can become "Centro, Santos". No match, or several of
    // which one is exactly the typed name, adds the text as typed. Only several partial matches
    // are unclear.
    if (found.length < 2 || isWhole) return this.add(found.length === 1 ? found[0]! : typed);
    this.typed.set(typed);
    this.#ambiguous.set(typed);
  }

  protected add(name: string): void {
    // The Set keeps a name that is already in the list from appearing twice.
    this.names.update((names) => [...new Set([...names, name])]);
  }
}
