/** A record that several people save whole. Each save gives it another stamp. */
export interface Stamped {
  stamp?: string;
}

const FIRST = 'first';

/** The record as it is handed out: one that was never saved, or long ago, has a stamp too. */
export const stamped = <T extends Stamped>(record: T): T => ({ stamp: FIRST, ...record });

/** Whether the record was made from what is stored. One without a stamp doesn't say. */
export const isOutdated = (sent: Stamped | undefined, stored: Stamped | undefined): boolean =>
  !!sent?.stamp && sent.stamp !== (stored?.stamp ?? FIRST);
