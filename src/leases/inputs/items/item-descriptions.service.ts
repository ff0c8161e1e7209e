/*
 * Turns the known description texts into autocomplete options, keeping one shared stream per kind
 * and language so that several editors cause a single request.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, shareReplay } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { LeaseService } from '../../lease.service';

/** Suggestions for item descriptions, read once for all editors. After a failure the next editor asks again. */
@Injectable({ providedIn: 'root' })
export class ItemDescriptions {
  readonly #leases = inject(LeaseService);
  readonly #dates = inject(Dates);
  readonly #known = new Map<string, Observable<string[]>>();

  of(kind: 'Invoice' | 'Lease' | 'Landlord'): Observable<AutocompleteOption[]> {
    const { language } = this.#dates.style();
    // The language is part of the key, so a change of language doesn't show texts cached in the
    // previous one.
    const key = `${kind} ${language}`;
    const words = this.#known.get(key) ?? this.#leases.getItemDescriptions(kind, language).pipe(shareReplay(1));
    this.#known.set(key, words);
    // Errors are caught behind the shared stream, so the empty list goes to this caller and isn't
    // cached.
    return words.pipe(
      map((all) => all.map((value) => ({ value, display_value: value }))),
      catchError(() => of([])),
    );
  }
}
