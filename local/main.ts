import { existsSync } from 'node:fs';
import { createServer } from '#local/server';

const port = Number(process.env['PORT'] ?? 4310);
const demoPassword = process.env['DEMO_PASSWORD'] ?? 'kavori-demo';
const folder = process.env['KAVORI_DATA'] ?? '.local';
const client = 'dist/client';

const { app } = await createServer({ folder, demoPassword, ...(existsSync(client) && { client }) });
await app.listen({ port, host: '127.0.0.1' });
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void app.close().then(() => process.exit(0)));
process.send?.('ready');
console.log(`Kavori: http://localhost:${port}`);
