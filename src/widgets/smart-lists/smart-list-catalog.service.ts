import { Injectable, signal } from '@angular/core';

/** The screens that offer smart lists. */
export type SmartListSource = 'contacts' | 'leads' | 'properties' | 'leases' | 'contracts' | 'landlord-accounts';

/** The counts that a screen may pass for its smart lists. */
type SmartListCount = 'countPending' | 'proposalsPending' | 'propertyReview' | 'count_lease_digital_real_estate';

/** A predefined selection of records that a list screen offers. */
export interface SmartListEntry {
  /** The key by which the server knows the list. */
  filter: string;
  /** Translation keys. */
  name: string;
  description?: string;
  /** The count to show beside the list while it is above zero. */
  count?: SmartListCount;
}

/** The smart lists of a screen, for an agency of the given type. */
export type SmartListTable = (accountType: string) => readonly SmartListEntry[];

/** The smart lists of all screens. Each screen registers its own before it opens the picker. */
@Injectable({ providedIn: 'root' })
export class SmartListCatalog {
  readonly #tables = signal<Partial<Record<SmartListSource, SmartListTable>>>({});

  register(source: SmartListSource, table: SmartListTable): void {
    this.#tables.update((tables) => ({ ...tables, [source]: table }));
  }

  lists(source: SmartListSource, accountType = ''): readonly SmartListEntry[] | undefined {
    return this.#tables()[source]?.(accountType);
  }
}
