/*
 * Collects neighborhoods, picked from suggestions or typed by name, and shows them as removable
 * chips. Each answer of the service is turned into options and remembered, and typed text is
 * matched against the remembered ones. A clear match joins the bound list; otherwise `unclear`
 * shows a hint, and a host that calls `check` learns that it can't go on yet.
 */
import { Component, computed, inject, model, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable, tap } from 'rxjs';
import { foldAccents } from '#core/texts/fold-accents';
import { NeighborhoodService } from '#settings/neighborhood.service';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';

type Option = AutocompleteOption & { city: string };

/** Selects several neighborhoods, each with its city: many cities have a "Centro". */
@Component({
  selector: 'neighborhood-select',
  imports: [ChosenChipsComponent, InputAutocompleteComponent, TranslatePipe],
  template: `
    <input-autocomplete
      name="neighborhood"
      activeScroll
      several
      [label]="'neighborhood' | translate"
      [dataSource]="getNeighborhoods"
      [minChars]="3"
      [maxNumList]="5"
      [value]="neighborhood()"
      (valueSelected)="neighborhoodSelected($event)"
      (valueChange)="neighborhood.set($event); unclear.set(false)"
      (customSelected)="takeTyped($event)"
    />
    @if (unclear()) {
      <p class="mdc-text-field-helper-text" role="status">{{ 'neighborhood_choose' | translate }}</p>
    }
    <chosen-chips [names]="names()" (removed)="removeNeighborhoodSelected($event)" />
  `,
})
export class NeighborhoodSelectComponent {
  readonly neighborhoods = model<{ name: string; city: string }[]>([]);

  readonly #service = inject(NeighborhoodService);
  private readonly field = viewChild.required(InputAutocompleteComponent);
  protected readonly neighborhood = signal<string | null>('');
  /** Whether the typed name fits no neighborhood, or several. */
  protected readonly unclear = signal(false);
  /**
   * The options of the latest answer. Typed names are looked up only here, so text entered before
   * any answer counts as unclear.
   */
  #offered: readonly Option[] = [];
  /**
   * A city can begin with a space, as when `withNeighborhood` splits "Centro, Santos" at the
   * comma, or be empty. The chip then reads "Centro - Santos", or just "Centro".
   */
  protected readonly names = computed(() =>
    this.neighborhoods().map(({ name, city }) => [name, city.trim()].filter(Boolean).join(' - ')),
  );

  /** Returns false if the typed text is unclear, and asks the user to choose one of the neighborhoods that fit it. */
  check(): boolean {
    if (!this.unclear()) return true;
    this.field().suggest();
    return false;
  }

  /**
   * Empties only the text and its hint. The chosen neighborhoods stay.
   */
  clear(): void {
    this.neighborhood.set('');
    this.unclear.set(false);
  }

  /**
   * An arrow function, because the template hands it over as a value and a plain method could lose
   * its `this`. The `tap` stores the very options that are being offered.
   */
  protected readonly getNeighborhoods = (text: string): Observable<Option[]> =>
    this.#service.getNeighborhoodsFromSearch(text).pipe(
      map(({ neighborhoods }) =>
        neighborhoods.map(({ name, city }) => ({
          value: name,
          city: city.name,
          display_value: [`${name}, ${city.name}`, city.administrative_area_level_1].filter(Boolean).join(' - '),
        })),
      ),
      tap((options) => (this.#offered = options)),
    );

  protected neighborhoodSelected({ value: name, city }: Option): void {
    // Name and city together identify a neighborhood, so the same name in two cities gives two
    // entries, and picking one twice changes nothing.
    if (!this.neighborhoods().some((one) => one.name === name && one.city.trim() === city))
      this.neighborhoods.update((chosen) => [...chosen, { name, city }]);
  }

  /** Takes the neighborhood with the typed name, or the only one whose name begins with it. */
  protected takeTyped(text: string): void {
    const typed = foldAccents(text);
    const begun = this.#offered.filter(({ value }) => foldAccents(value).startsWith(typed));
    const exact = begun.filter(({ value }) => foldAccents(value) === typed);
    // Exact names win over mere beginnings: "Centro" takes "Centro" although "Centro Histórico" is
    // offered too. If two cities have a "Centro", both are exact, `others` is not empty and the
    // user has to choose. No match leaves `one` undefined, which is unclear as well.
    const [one, ...others] = exact.length ? exact : begun;
    if (one && !others.length) this.neighborhoodSelected(one);
    else {
      // Puts the text back if the field was emptied, so that the user can correct it, but keeps
      // anything that is already there.
      this.neighborhood.update((next) => next || text);
      this.unclear.set(true);
    }
  }

  protected removeNeighborhoodSelected(index: number): void {
    // The chip's index fits because `names` keeps the order of `neighborhoods`. A copy is needed
    // for the model to notice the change.
    this.neighborhoods.update((chosen) => chosen.toSpliced(index, 1));
  }
}
