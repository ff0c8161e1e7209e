import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { chromium as playwrights } from '@playwright/test';

/** Other machines use Playwright's own Chromium, which has to be fetched. */
const HAS_PACKED_BROWSER = process.platform === 'linux' && process.arch === 'x64';
/** System libraries of the browser. Its package unpacks them only in cloud functions. */
const PACKED_LIBRARIES = 'node_modules/@sparticuz/chromium/bin/al2023.tar.br';

function unpackLibraries(): string {
  const folder = path.join(tmpdir(), 'al2023');
  if (!existsSync(folder)) {
    mkdirSync(folder);
    execFileSync('tar', ['-x', '-C', folder], { input: brotliDecompressSync(readFileSync(PACKED_LIBRARIES)) });
  }
  return path.join(folder, 'lib');
}

export const mustFetchBrowser = (): boolean =>
  !process.env['CHROMIUM'] && !HAS_PACKED_BROWSER && !existsSync(playwrights.executablePath());

/**
 * Finds Chromium for walks and benches: the one that CHROMIUM names, or else the one in the development packages, so that
 * all machines use the same. Writes its place to the environment, where child processes find it. Without a place,
 * Playwright takes its own.
 */
export async function findBrowser(): Promise<{ executablePath?: string }> {
  const { env } = process;
  if (mustFetchBrowser()) throw new Error('There is no browser yet. Fetch it with "npx playwright install chromium".');
  if (!env['CHROMIUM'] && HAS_PACKED_BROWSER) {
    const { default: chromium } = await import('@sparticuz/chromium');
    env['LD_LIBRARY_PATH'] = [unpackLibraries(), env['LD_LIBRARY_PATH']].filter(Boolean).join(':');
    env['CHROMIUM'] = await chromium.executablePath();
    env['FONTCONFIG_PATH'] ??= path.join(tmpdir(), 'fonts');
  }
  return { executablePath: env['CHROMIUM'] };
}
