/*
 * Runs the project's checks and sums them up in one count and one exit code. It empties the report
 * folder, provides a browser and merges the texts; then five steps run side by side, and the sizes
 * and the walks follow one after the other. Each step adds to the shared total and may set the
 * shared failure flag, which alone decides the exit code.
 */
import { spawn, spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { mustFetchBrowser } from '#tools/browser';
import { mergeTexts } from '#tools/texts';

interface Totals {
  passed: number;
  failed: number;
  /** The tests that passed only at the second try. */
  flaky?: string[];
}

interface Step {
  name: string;
  command: string;
  env?: Record<string, string>;
  /** Reads the number of tests, for steps that run tests. */
  totals?: () => Totals;
}

const REPORTS = '.generated/reports';
const total: Totals = { passed: 0, failed: 0 };
let broken = false;

/** Runs a step, and prints its output only if it fails. */
async function run({ name, command, env, totals }: Step): Promise<void> {
  const started = Date.now();
  const output: string[] = [];
  const child = spawn(command, { shell: true, env: { ...process.env, CI: '1', FORCE_COLOR: '0', ...env } });
  child.stdout.on('data', (text: Buffer) => output.push(text.toString()));
  child.stderr.on('data', (text: Buffer) => output.push(text.toString()));
  // The close event comes after both output streams have ended, so the output is complete here.
  // The code is null if a signal ended the step, which counts as a failure below.
  const code = await new Promise<number | null>((done) => child.on('close', done));
  let counted: Totals | undefined;
  try {
    // A missing or unreadable report makes the reader throw, and the step then adds no test
    // counts.
    counted = totals?.();
  } catch {
    output.push(`${name} left no report.\n`);
  }
  // Parallel steps share these totals, but nothing is awaited from here on, so their sums and
  // printed lines don't mix.
  total.passed += counted?.passed ?? 0;
  total.failed += counted?.failed ?? 0;
  // Count a step that fails without a failed test as one failure.
  if (code !== 0 && !counted?.failed) total.failed++;
  if (code !== 0) broken = true;
  const figures = counted ? `, ${counted.passed} passed, ${counted.failed} failed` : '';
  console.log(`${code === 0 ? '✓' : '✗'} ${name} (${Math.round((Date.now() - started) / 1000)} s${figures})`);
  for (const test of counted?.flaky ?? []) console.log(`  passed only at the second try: ${test}`);
  if (code !== 0) console.log(output.join(''));
}

function unitTotals(file: string): Totals {
  const report = JSON.parse(readFileSync(`${REPORTS}/${file}`, 'utf8')) as {
    numPassedTests: number;
    numFailedTests: number;
    numFailedTestSuites: number;
  };
  return { passed: report.numPassedTests, failed: report.numFailedTests };
}

interface Suite {
  specs: { file: string; line: number; title: string; tests: { status: string }[] }[];
  suites?: Suite[];
}

/**
 * Suites nest to any depth; one without inner suites ends the recursion.
 */
const specsIn = ({ specs, suites = [] }: Suite): Suite['specs'] => [...specs, ...suites.flatMap(specsIn)];

function walkTotals(): Totals {
  const { stats, suites } = JSON.parse(readFileSync(`${REPORTS}/walks.json`, 'utf8')) as {
    stats: { expected: number; flaky: number; unexpected: number };
    suites: Suite[];
  };
  const flaky = suites.flatMap(specsIn).filter(({ tests }) => tests.some(({ status }) => status === 'flaky'));
  // A test that passed at the second try counts as passed: 40 expected, 2 flaky and 1 unexpected
  // give 42 passed and 1 failed.
  return {
    passed: stats.expected + stats.flaky,
    failed: stats.unexpected,
    flaky: flaky.map(({ file, line, title }) => `${file}:${line} ${title}`),
  };
}

// Remove the reports of an earlier run, or a step that dies before it writes one would be counted
// with old figures.
rmSync(REPORTS, { recursive: true, force: true });
mkdirSync(REPORTS, { recursive: true });
try {
  if (mustFetchBrowser()) {
    console.log("Fetching Playwright's Chromium for the walks…");
    const { status } = spawnSync('playwright install chromium', { shell: true, stdio: 'inherit' });
    if (status !== 0) throw new Error('Chromium could not be fetched. Set CHROMIUM to the path of one, and try again.');
  }
  // Faulty texts throw here, and the catch below then skips all steps.
  mergeTexts();
  console.log('✓ texts');
  // A failing command doesn't reject its promise, so the other steps finish and the later ones
  // still run.
  await Promise.all([
    run({ name: 'types', command: 'node tools/types.ts' }),
    run({ name: 'lint', command: 'npm run lint' }),
    run({
      name: 'units of the client',
      command: `ng test --watch=false --reporters=default --reporters=json --output-file=${REPORTS}/client.json`,
      totals: () => unitTotals('client.json'),
    }),
    run({
      name: 'units of the services',
      command: `vitest run --config vitest.local.ts --reporter=default --reporter=json --outputFile=${REPORTS}/services.json`,
      totals: () => unitTotals('services.json'),
    }),
    run({ name: 'build', command: 'node tools/build.ts && node tools/build.ts showcase' }),
  ]);
  await run({ name: 'sizes', command: 'node tools/bench.ts --sizes --jobs=3' });
  await run({
    name: 'walks',
    command: 'playwright test --config e2e/playwright.config.ts --reporter=list,json',
    env: { PLAYWRIGHT_JSON_OUTPUT_FILE: `${REPORTS}/walks.json`, PLAYWRIGHT_JSON_OUTPUT_NAME: `${REPORTS}/walks.json` },
    totals: walkTotals,
  });
} catch (error) {
  console.log(`✗ ${(error as Error).message}`);
  total.failed++;
  broken = true;
}
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exitCode = broken ? 1 : 0;
