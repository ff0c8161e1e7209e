/** A conversation that the agency's support chat keeps with a contact. */
export interface ChatConversation {
  /** By which the support chat knows it. */
  session_id: string;
  updated_at: string;
  last_message: string;
  /** The key of a text, and a style. */
  state: 'pending' | 'unresolved' | 'resolved';
}
