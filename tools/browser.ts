import { existsSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

export interface FoundBrowser {
  executablePath: string;
  env: Record<string, string>;
}

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/**
 * Finds a Chromium for walks and benches: the one in CHROMIUM, then on the PATH, and then in the development packages,
 * which include its system libraries.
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

  // The package unpacks its libraries only in a cloud function, so pretend to be one.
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
