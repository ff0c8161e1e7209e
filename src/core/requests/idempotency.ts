/** Names a write; every try of it carries the same. */
export const KEY_HEADER = 'idempotency-key';
/** Tells the tries of one write apart whose bodies differ. On a reply it names the one that was stored. */
export const EDITION_HEADER = 'idempotency-edition';
