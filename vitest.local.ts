import { defineConfig } from 'vitest/config';

/** The tests of the local services and the tools; they run in Node.js alone. */
export default defineConfig({
  test: {
    include: ['{local,tools}/**/*.test.ts'],
    globals: true,
    // The services write the demo agencies first, which takes its time on a busy machine.
    hookTimeout: 60_000,
  },
});
