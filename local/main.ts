/*
 * Starts the local server on the loopback address, prints the demo accounts and closes the server
 * on a signal. Storage faults while it is created and a port in use end the process with code 1
 * and a short message; other errors are thrown on with their stack.
 */
import { existsSync } from 'node:fs';
import { port } from '#local/own-address';
import { createServer } from '#local/server';
import { logFault, storageFault } from '#local/store/log-fault';

const demoPassword = process.env['DEMO_PASSWORD'] ?? 'kavori-demo';
const folder = process.env['KAVORI_DATA'] ?? '.local';
const client = 'dist/client';

if (!existsSync(folder)) console.log('Writing the demo agencies…');
const { app } = await createServer({
  folder,
  demoPassword,
  mapTiles: true,
  ...(existsSync(client) && { client }),
}).catch((error: unknown) => {
  if (!storageFault(error)) throw error;
  logFault(error);
  process.exit(1);
});
try {
  await app.listen({ port, host: '127.0.0.1' });
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
  console.error(`Something already answers on port ${port}. Stop it, or choose another with PORT=4311.`);
  process.exit(1);
}
// `once` removes the handler after the first signal, so pressing Ctrl+C again while `close` is
// still waiting ends the process at once.
for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => void app.close().then(() => process.exit(0)));
console.log(`
Kavori is ready: http://localhost:${port}

  ana@kavori.local     administrator of two agencies
  bruno@kavori.local   broker with limited rules
  diego@kavori.local   administrator of a partner agency
  carla@kavori.local   without an active account

Their password is ${demoPassword}. Mails that Kavori sends: http://localhost:${port}/identity/mails
`);
