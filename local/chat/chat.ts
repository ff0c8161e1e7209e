import type { LocalArea } from '#local/services';
import { writeDemoChats } from './demo/demo-chats.ts';
import { followPresence } from './presence.ts';
import { followProposals } from './proposal-messages.ts';

/** Clients write rooms and messages directly to the document store. chat-rights.ts has the rules. */
export const chat: LocalArea = {
  register(services) {
    followPresence(services);
    followProposals(services);
  },
  demo: writeDemoChats,
};
