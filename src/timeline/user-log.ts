import type { TimelineLink } from './timeline-item';

/** Something that a user did. Its title is the key of type, "_item_", action and "d": "deal_item_created". */
export interface UserLog {
  type: string;
  action: string;
  created_at: string;
  details: Record<string, unknown>;
  links?: TimelineLink;
}

export interface UserLogs {
  user_logs: UserLog[];
  /** Empty when no page follows. */
  cursor: string;
}
