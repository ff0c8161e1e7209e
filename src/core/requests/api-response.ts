import type { AccessLevel } from '#core/user/user-rules';

/** What a read delivers: the reply, the user's level on its area and, with some lists, the user's rules. */
export interface ApiResponse<T = unknown> {
  body: T;
  accessLevel?: AccessLevel;
  rules?: Record<string, unknown>;
}
