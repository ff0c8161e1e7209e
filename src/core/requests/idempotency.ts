/** Identifies a write. All its retries have the same key. */
export const KEY_HEADER = 'idempotency-key';
/** Tells retries with different bodies apart. In a reply, it is the edition that the server has stored. */
export const EDITION_HEADER = 'idempotency-edition';
/**
 * Services that know these headers send this one with every reply to a signed-in user. Others may not allow the headers,
 * and browsers would then block every write.
 */
export const SUPPORT_HEADER = 'accepts-idempotency-key';
