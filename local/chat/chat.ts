import type { LocalArea } from '#local/services';
import { writeDemoChats } from './demo/demo-chats.ts';
import { followPresence } from './presence.ts';
import { followProposals } from './proposal-messages.ts';

/** Rooms and messages lie in the document store, where the clients write them; the rights stand in chat-rights.ts. */
export const chat: LocalArea = {
  register(services) {
    followPresence(services);
    followProposals(services);
  },
  demo: writeDemoChats,
};
