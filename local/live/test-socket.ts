/*
 * Opens a socket to the live service for tests, signs in and pairs each message with its answer by
 * id. Later messages of a watch are for the test to hear on `socket`.
 */
import type { WebSocket } from 'ws';
import type { TestServer } from '#local/test-client';

interface SocketAnswer {
  id?: number;
  error?: string;
  data?: Record<string, unknown> | null;
  changes?: { id: string }[];
}

export interface TestSocket {
  /** Sends a message, or a raw text, and returns the first answer. */
  ask: (message: object | string) => Promise<SocketAnswer>;
  socket: WebSocket;
}

/** A signed-in client of the live service, for tests. */
export async function openSocket({ app, services }: TestServer, email: string, password = 'x'): Promise<TestSocket> {
  await app.ready();
  const socket = await app.injectWS('/live');
  let last = 0;
  const ask: TestSocket['ask'] = (message) =>
    new Promise((resolve) => {
      // A raw text gets no id of its own, so its answer is the one with id 0 or none.
      const id = typeof message === 'string' ? 0 : ++last;
      // Listens before sending, and stops at the first match.
      socket.on('message', function hear(raw) {
        const answer = JSON.parse(String(raw)) as SocketAnswer;
        if ((answer.id ?? 0) !== id) return;
        socket.off('message', hear);
        resolve(answer);
      });
      socket.send(typeof message === 'string' ? message : JSON.stringify({ id, ...message }));
    });
  await ask({ do: 'sign-in', token: services.accounts.signIn(email, password).idToken });
  return { ask, socket };
}
