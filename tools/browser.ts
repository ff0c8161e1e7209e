import { existsSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

export interface FoundBrowser {
  executablePath: string;
  env: Record<string, string>;
}

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/**
 * A Chromium for the walks and the bench: the one that CHROMIUM names, else one on the PATH, else
 * the one that comes with the development packages, which brings the system libraries it needs.
 */
export async function findBrowser(): Promise<FoundBrowser> {
  const env = Object.fromEntries(
    Object.entries(process.env).filter((entry): entry is [string, string] => entry[1] !== undefined),
  );
  const onPath = (process.env['PATH'] ?? '')
    .split(path.delimiter)
    .flatMap((folder) => NAMES.map((name) => path.join(folder, name)))
    .find(existsSync);
  const given = process.env['CHROMIUM'] || onPath;
  if (given) return { executablePath: given, env };

  // It unpacks its libraries only where it believes to be in a cloud function.
  const before = process.env['AWS_EXECUTION_ENV'];
  process.env['AWS_EXECUTION_ENV'] = 'AWS_Lambda_nodejs24.x';
  const { default: chromium } = await import('@sparticuz/chromium');
  const executablePath = await chromium.executablePath();
  if (before === undefined) delete process.env['AWS_EXECUTION_ENV'];
  else process.env['AWS_EXECUTION_ENV'] = before;
  const libraries = path.join(tmpdir(), 'al2023', 'lib');
  return {
    executablePath,
    env: {
      ...env,
      LD_LIBRARY_PATH: [libraries, env['LD_LIBRARY_PATH']].filter(Boolean).join(':'),
      FONTCONFIG_PATH: env['FONTCONFIG_PATH'] ?? path.join(tmpdir(), 'fonts'),
    },
  };
}
