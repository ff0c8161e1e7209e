/** Whether two plain records, or their drafts, hold other values. */
export const differ = (one: unknown, other: unknown): boolean => JSON.stringify(one) !== JSON.stringify(other);
