import { spawn } from 'node:child_process';
import { watch } from 'node:fs';
import { mergeTexts } from '#tools/texts';

// Rebuilds the client and restarts the local services after changes.
mergeTexts();
watch('src', { recursive: true }, (_event, file) => {
  if (!file || !/\.(en|pt)\.json$/.test(file)) return;
  try {
    mergeTexts();
  } catch (error) {
    console.error((error as Error).message);
  }
});
const options = { stdio: 'inherit', shell: process.platform === 'win32' } as const;
const client = spawn('ng', ['build', '--watch', '--configuration=development'], options);
const services = spawn('node', ['--watch-path=local', '--watch-path=src/core', 'local/main.ts'], options);
process.once('SIGINT', () => {
  client.kill();
  services.kill();
});
