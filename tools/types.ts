import { spawnSync } from 'node:child_process';
import { existsSync, writeFileSync } from 'node:fs';
import { mergeTexts } from '#tools/texts';

/**
 * Checks the types, including templates. With names of areas ("npm run types -- contacts") it checks only these, within
 * seconds.
 */
function check(command: string, config: string): boolean {
  return (
    spawnSync(command, ['-p', config, '--noEmit'], { stdio: 'inherit', shell: process.platform === 'win32' }).status ===
    0
  );
}

const areas = process.argv.slice(2);
// The types of the services' refusals use the merged texts.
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
