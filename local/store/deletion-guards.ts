import type { Reason } from '#local/refusal';
import type { Services } from '#local/services';
import { SharedHook } from '#local/store/hook';

/** Returns why a record can't be deleted, or undefined. */
type DeletionGuard = (database: string, id: number) => Reason | undefined;

const guards = {
  contact: new SharedHook<DeletionGuard>(),
  property: new SharedHook<DeletionGuard>(),
};

/** Prevents the deletion of contacts or properties that the area's records need. */
export function registerDeletionGuard(
  services: Pick<Services, 'db'>,
  kind: keyof typeof guards,
  guard: DeletionGuard,
): void {
  guards[kind].add(services, guard);
}

export function whyNotDeleted(
  services: Pick<Services, 'db'>,
  kind: keyof typeof guards,
  database: string,
  id: number,
): Reason | undefined {
  for (const guard of guards[kind].all(services)) {
    const reason = guard(database, id);
    if (reason) return reason;
  }
  return undefined;
}
