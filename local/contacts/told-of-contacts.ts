import type { Services } from '#local/services';
import { Told } from '#local/store/told';

/** Gives why a contact can't be deleted, in the words that clients know. */
type Keeps = (database: string, id: number) => string | undefined;

const keepers = new Told<Set<Keeps>>();

/** An area whose records refer to contacts says here which ones it can't do without. */
export function keepsContacts(services: Pick<Services, 'db'>, keeps: Keeps): void {
  keepers.tell(services, (keepers.ask(services) ?? new Set<Keeps>()).add(keeps));
}

export function contactKeptFor(services: Pick<Services, 'db'>, database: string, id: number): string | undefined {
  for (const keeps of keepers.ask(services) ?? []) {
    const reason = keeps(database, id);
    if (reason) return reason;
  }
  return undefined;
}
