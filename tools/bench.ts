import { execFile } from 'node:child_process';
import { globSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { type Browser, chromium } from '@playwright/test';
import type { Bench, BenchRow } from '#tools/bench/kit/bench';
import { Stage } from '#tools/bench/kit/stage';
import { findBrowser } from '#tools/browser';
import { buildIfNeeded } from '#tools/build';

/**
 * "npm run bench -- properties" runs tools/bench/properties.ts and properties-*.ts, "properties-form.ts" only one file.
 * "--sizes" measures no times. "--jobs=4" runs four files at a time; each needs two cores.
 */
const { values, positionals: areas } = parseArgs({
  options: { sizes: { type: 'boolean' }, jobs: { type: 'string' } },
  allowPositionals: true,
});
const all = globSync('tools/bench/*.ts')
  .map((file) => path.basename(file, '.ts'))
  .sort();
const isOf = (name: string, area: string): boolean =>
  name === area || `${name}.ts` === area || name.startsWith(`${area}-`);
const unknown = areas.find((area) => !all.some((name) => isOf(name, area)));
if (unknown) throw new Error(`There is no bench "${unknown}". There are: ${all.join(', ')}.`);

const failures: string[] = [];

async function measure(row: BenchRow, stages: Stage[], counts: number[]): Promise<void> {
  // Sizes don't depend on the number of records, so measure them once.
  const taking = row.unit === 'kB' ? stages.slice(0, 1) : stages;
  const best = taking.map(() => Infinity);
  // Alternate between the stages, so that changes in the machine's load affect both.
  for (let run = 0; run < row.runs; run++) {
    const pages = await Promise.all(taking.map((stage) => stage.prepare(row)));
    for (const [i, stage] of taking.entries()) best[i] = Math.min(best[i]!, await stage.measure(row, pages[i]!));
  }
  const figures = best.map((figure, i) => {
    const among = best.length > 1 ? ` with ${counts[i]!.toLocaleString('en')}` : '';
    return `${figure.toFixed(0).padStart(5)} ${row.unit}${among}`;
  });
  const over = best.some((figure) => figure > row.limit);
  console.log(`  ${row.name.padEnd(48)}${figures.join(',')} of ${row.limit}${over ? '  ← too much' : ''}`);
  if (over && row.unit === 'kB') failures.push(`Too large: ${row.name}`);
}

async function run(browser: Browser, name: string): Promise<void> {
  const { bench } = (await import(`#tools/bench/${name}`)) as { bench: Bench };
  const rows = bench.rows.filter((row) => !values.sizes || row.unit === 'kB');
  if (!rows.length) return;
  console.log(name);
  const { crowd } = bench;
  const counts = !crowd ? [0] : values.sizes ? [crowd.few] : [crowd.few, crowd.many];
  const stages = counts.map(() => new Stage(browser, bench));
  try {
    for (const [i, stage] of stages.entries())
      await stage.start((services, database) => crowd?.fill(services, database, counts[i]!));
    for (const row of rows)
      await measure(row, stages, counts).catch((error: Error) => failures.push(`${row.name}: ${error.message}`));
  } finally {
    for (const stage of stages) await stage.end();
  }
}

async function runInTurn(names: string[]): Promise<void> {
  const found = await findBrowser();
  // Chromium now and then crashes while it starts beside others.
  const browser = await chromium.launch(found).catch(() => chromium.launch(found));
  try {
    for (const name of names) await run(browser, name);
  } finally {
    await browser.close();
  }
}

/** Runs each file in its own process, because the services run in the process that measures them. */
async function runSideBySide(names: string[], jobs: number): Promise<void> {
  // The first search unpacks the browser, which several processes can't do at once.
  await findBrowser();
  const work = async (): Promise<void> => {
    for (let name = names.shift(); name; name = names.shift()) {
      const command = [import.meta.filename, `${name}.ts`, ...(values.sizes ? ['--sizes'] : [])];
      await new Promise<void>((done) =>
        execFile(process.execPath, command, (failed, rows, faults) => {
          process.stdout.write(rows);
          if (failed) failures.push(`${name}: ${faults.trim()}`);
          done();
        }),
      );
    }
  };
  await Promise.all(Array.from({ length: jobs }, work));
}

await buildIfNeeded();
const chosen = all.filter((name) => !areas.length || areas.some((area) => isOf(name, area)));
await (Number(values.jobs) > 1 ? runSideBySide(chosen, Number(values.jobs)) : runInTurn(chosen));
for (const failure of failures) console.error(failure);
process.exitCode = failures.length ? 1 : 0;
