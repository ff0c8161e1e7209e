import { spawnSync } from 'node:child_process';
import { existsSync, writeFileSync } from 'node:fs';
import { mergeTexts } from '#tools/texts';

/**
 * Checks the types, templates included: of everything, or in seconds of the areas that are named
 * ("npm run types -- contacts").
 */
function check(command: string, config: string): boolean {
  return (
    spawnSync(command, ['-p', config, '--noEmit'], { stdio: 'inherit', shell: process.platform === 'win32' }).status ===
    0
  );
}

const areas = process.argv.slice(2);
// The services' refusals are checked against the client's texts.
mergeTexts();
let good = true;
for (const area of areas) {
  if (!existsSync(`src/${area}`) && !existsSync(`local/${area}`)) throw new Error(`There is no area "${area}".`);
  writeFileSync(
    `.generated/tsconfig.${area}.json`,
    JSON.stringify({ extends: '../tsconfig.test.json', include: [`../src/${area}/**/*.ts`, '../src/**/names.ts'] }),
  );
  if (existsSync(`src/${area}`)) good = check('ngc', `.generated/tsconfig.${area}.json`) && good;
}
if (!areas.length) good = check('ngc', 'tsconfig.test.json') && good;
if (!areas.length) good = check('tsc', 'tsconfig.worker.json') && good;
good = check('tsc', 'tsconfig.local.json') && good;
process.exitCode = good ? 0 : 1;
