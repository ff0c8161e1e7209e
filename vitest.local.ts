import { defineConfig } from 'vitest/config';

/** The tests of the local services and the tools; they run in Node.js alone. */
export default defineConfig({ test: { include: ['{local,tools}/**/*.test.ts'], globals: true } });
