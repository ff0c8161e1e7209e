/** A record that is saved as a whole. Its stamp changes with each save, to detect outdated copies. */
export interface Stamped {
  stamp?: string;
}

const FIRST = 'first';

/** Adds the first stamp to a record without one, such as one that was never saved. */
export const stamped = <T extends Stamped>(record: T): T => ({ stamp: FIRST, ...record });

/** Whether the record is based on an older state than the stored one. Records without a stamp are accepted. */
export const isOutdated = (sent: Stamped | undefined, stored: Stamped | undefined): boolean =>
  !!sent?.stamp && sent.stamp !== (stored?.stamp ?? FIRST);
