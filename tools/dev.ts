import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, rmSync } from 'node:fs';
import { CLIENT, latestChange } from '#tools/build';
import { mergeTexts } from '#tools/texts';

// Rebuilds the client and restarts the local services after changes. The services start when there is a client to serve.
rmSync(CLIENT, { recursive: true, force: true });
let services: ChildProcess | undefined;
let latest = 0;

/** Compares times every second, because on Linux Node.js stops watching a file that an editor has replaced. */
async function followChanges(): Promise<void> {
  const change = latestChange(['{src,local}/**/*.{ts,json}']);
  const isNew = change !== latest;
  latest = change;
  try {
    if (isNew) mergeTexts();
  } catch (error) {
    console.error((error as Error).message);
  }
  if (existsSync(`${CLIENT}/index.html`) && (isNew || !services)) {
    if (services?.kill()) await once(services, 'exit');
    services = spawn(process.execPath, ['local/main.ts'], { stdio: 'inherit' });
  }
  setTimeout(followChanges, 1000).unref();
}

void followChanges();
const client = spawn('ng', ['build', '--watch', '--configuration=development'], {
  stdio: 'inherit',
  shell: process.platform === 'win32',
});
process.once('SIGINT', () => {
  client.kill();
  services?.kill();
});
