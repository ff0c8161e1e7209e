/*
 * Lists the countries in a popover, narrows them by the search text and closes the `Screen` with
 * the chosen one. The language feeds the sorted names, the search filters those, and `marked` is
 * an index into the filtered list. A click and the Enter key both end in `screen.close`, while the
 * arrow keys move the mark and scroll to it after the next render.
 */
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { Screen } from '#core/navigation/screen';
import { foldAccents } from '#core/texts/fold-accents';
import { countries, type Country } from './countries';
import { InputFieldComponent } from '../input-field.component';

/** The countries with their flags and phone codes, searchable by name or code. Closes with the chosen country. */
@Component({
  selector: 'country-menu',
  imports: [InputFieldComponent, TranslatePipe],
  template: `
    <input-field [(value)]="search" [label]="'search' | translate" />
    <div class="countries" role="listbox" [attr.aria-label]="'country' | translate">
      @for (country of found(); track country.alpha2Code; let i = $index) {
        <button
          type="button"
          role="option"
          [tabindex]="i === marked() ? 0 : -1"
          [class.marked]="i === marked()"
          [attr.aria-selected]="country.alpha2Code === selected()"
          (click)="screen.close(country)"
        >
          <img
            [src]="'./build/flags/4x3/' + country.alpha2Code + '.svg'"
            alt=""
            loading="lazy"
            width="24"
            height="18"
          />
          <span>{{ country.name }}</span>
          <span class="code">{{ country.country_code }}</span>
        </button>
      } @empty {
        <p>{{ 'not_found' | translate }}</p>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      inline-size: 320px;
      max-inline-size: 100%;
      padding: 8px;
    }
    .countries {
      block-size: min(300px, 45dvh);
      margin-block-start: 8px;
      overflow: auto;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: var(--button);
      padding: 4px 12px;
      border-radius: var(--corner);
      text-align: start;
    }
    button:hover,
    .marked {
      background: var(--field);
    }
    [aria-selected='true'] {
      font-weight: 550;
    }
    .code {
      margin-inline-start: auto;
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    img {
      border-radius: 2px;
      box-shadow: 0 0 0 1px var(--line);
    }
    p {
      margin: 16px;
      color: var(--ink-second);
    }
  `,
  host: { '(keydown)': 'onKey($event)' },
})
export class CountryMenuComponent {
  /** The `alpha2Code` of the current country. */
  readonly selected = input('');
  readonly screen = inject<Screen<Country>>(Screen);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * `afterNextRender` needs an injection context, which a key handler doesn't have, so
   * `#showMarked` passes this injector.
   */
  readonly #injector = inject(Injector);
  readonly #language = inject(TextsService).language;
  protected readonly search = signal('');

  /**
   * Depends on the language alone, so typing in the search doesn't name and sort the countries
   * again.
   */
  readonly #named = computed(() => {
    const names = new Intl.DisplayNames(this.#language(), { type: 'region' });
    const named = countries.map((country) => ({
      ...country,
      name: names.of(country.alpha2Code.toUpperCase()) ?? country.alpha2Code,
    }));
    // Sorts the new array from `map` in place. `countries` itself must keep its order, because
    // `splitPhone` takes the first of several countries with the same code.
    return named.sort((a, b) => a.name.localeCompare(b.name, this.#language()));
  });
  protected readonly found = computed(() => {
    const wanted = foldAccents(this.search().trim());
    // Without digits in the search, `code` is empty and the test below skips it; a bare "+" would
    // match each country. "35" finds both +351 and +358, and an empty search keeps the whole list.
    const code = wanted.replace(/\D/g, '');
    return this.#named().filter(
      ({ name, country_code }) => foldAccents(name).includes(wanted) || (code && country_code.startsWith(`+${code}`)),
    );
  });
  /**
   * A changed search marks the first hit. Without a search the selected country is marked, or -1
   * if it isn't in the list. Arrow keys overwrite this until a source changes.
   */
  protected readonly marked = linkedSignal(() =>
    this.search() ? 0 : this.found().findIndex(({ alpha2Code }) => alpha2Code === this.selected()),
  );

  constructor() {
    this.#showMarked('center');
  }

  protected onKey(event: KeyboardEvent): void {
    // Other keys give undefined and go on to the search field.
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step && event.key !== 'Enter') return;
    // Keeps the arrows from moving the caret or scrolling, and Enter from also clicking a focused
    // option.
    event.preventDefault();
    if (!step) {
      // Undefined at -1 or in an empty list, and then Enter does nothing.
      const country: Country | undefined = this.found()[this.marked()];
      if (country) this.screen.close(country);
      return;
    }
    // Stops at both ends instead of wrapping around. From -1, either arrow marks the first
    // country; an empty list gives -1.
    this.marked.update((at) => Math.min(Math.max(at + step, 0), this.found().length - 1));
    this.#showMarked('nearest');
  }

  /**
   * Waits for the render, because the `marked` class still sits on the old option until then.
   */
  #showMarked(block: ScrollLogicalPosition): void {
    afterNextRender(() => this.#element.querySelector('.marked')?.scrollIntoView({ block }), {
      injector: this.#injector,
    });
  }
}
