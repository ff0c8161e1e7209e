import { defineConfig } from 'vitest/config';

/** The tests of the local services and the tools; they run in Node.js alone. */
export default defineConfig({
  test: {
    include: ['{local,tools}/**/*.test.ts'],
    globals: true,
    globalSetup: 'local/rest/kept-shapes.ts',
    setupFiles: 'local/fixed-day.ts',
    // The services write the demo agencies first, which takes its time; and no test fails because the machine is busy.
    hookTimeout: 180_000,
    testTimeout: 30_000,
    // Files that run one after another share the loaded modules, and with them the demo records (local/demo/demo-folder.ts).
    isolate: false,
  },
});
