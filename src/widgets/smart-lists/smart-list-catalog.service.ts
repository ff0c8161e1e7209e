import { Injectable, signal } from '@angular/core';

/** The screens that offer smart lists. */
export type SmartListSource = 'contacts' | 'leads' | 'properties' | 'leases' | 'contracts' | 'landlord-accounts';

/** The numbers that a screen may pass for its lists. */
type SmartListCount = 'countPending' | 'proposalsPending' | 'propertyReview' | 'count_lease_digital_real_estate';

/** A saved selection that a list screen offers. */
export interface SmartListEntry {
  /** The list's key, which the server knows. */
  filter: string;
  /** Translation keys. */
  name: string;
  description?: string;
  /** The number that stands beside the list while it is above zero. */
  count?: SmartListCount;
}

/** The lists of a screen in their order, for an agency of the given kind. */
export type SmartListTable = (accountType: string) => readonly SmartListEntry[];

/** Which smart lists there are. Each screen registers its own, before it shows the picker. */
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
