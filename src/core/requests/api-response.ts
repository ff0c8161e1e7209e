import type { AccessLevel } from '#core/user/user-rules';

/** A reply with the user's access level for its area and, for some lists, the user's rules. */
export interface ApiResponse<T = unknown> {
  body: T;
  accessLevel?: AccessLevel;
  rules?: Record<string, unknown>;
}
