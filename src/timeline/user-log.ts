import type { TimelineLink } from './timeline-item';

/** An action of a user. Its title's translation key is type + "_item_" + action + "d": "deal_item_created". */
export interface UserLog {
  type: string & {};
  action: string;
  created_at: string;
  details: Record<string, unknown>;
  links?: TimelineLink;
}

export interface UserLogs {
  user_logs: UserLog[];
  /** Empty on the last page. */
  cursor: string;
}
