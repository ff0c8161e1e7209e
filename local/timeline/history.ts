import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** The kinds of records that have a history. */
export type HistoryParent = 'person' | 'organization' | 'lead' | 'property' | 'deal' | 'lease' | 'contract';

export interface HistoryLink {
  /** "Deal", "Lease", "Contract", "Property", or the kind of a contact. */
  type: string;
  link_id?: string;
  link_code?: string;
  title?: string;
  profile_image_url?: string | null;
}

/** Something that happened to one record or several, or that is planned. */
export interface HistoryEntry {
  /** The records whose histories show it. */
  of: [kind: HistoryParent, db_id: number | string][];
  type: string;
  details: Record<string, unknown>;
  links?: HistoryLink;
  status?: string;
  /** The uid of who did it; nothing for what the system does itself. */
  by?: string;
  /** An instant; now, unless it is told later. */
  at?: string;
  /** Planned, and not yet done. */
  future?: boolean;
}

export type StoredEntry = Omit<HistoryEntry, 'of' | 'at'> & Stored & { of: string[]; at: string };

export const historyRecords = openOnce<StoredEntry>({
  name: 'history',
  columns: { of: (entry) => entry.of, age: (entry) => -Date.parse(entry.at), type: (entry) => entry.type, future: (entry) => entry.future === true },
  orders: [['age']],
});

const place = (kind: HistoryParent, id: number | string): string => `${kind}:${id}`;

/** Writes into the histories of the records that it concerns. Every area tells its own events. */
export function tellHistory(services: Pick<Services, 'db'>, database: string, { of, at = new Date().toISOString(), ...entry }: HistoryEntry): StoredEntry {
  return historyRecords(services).insert(database, { ...entry, at, of: of.map(([kind, id]) => place(kind, id)) });
}

/** A record's history, the latest first. */
export function historyOf(services: Pick<Services, 'db'>, database: string, kind: HistoryParent, id: number | string): StoredEntry[] {
  return historyRecords(services).all(database, { of: { has: place(kind, id) } }, ['age']);
}
