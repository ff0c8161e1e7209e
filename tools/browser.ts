import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { brotliDecompressSync } from 'node:zlib';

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

/**
 * Finds Chromium for walks and benches: the one that CHROMIUM names, or else the one in the development packages, so that
 * all machines use the same. Writes its place to the environment, where child processes find it.
 */
export async function findBrowser(): Promise<{ executablePath: string }> {
  const { env } = process;
  if (!env['CHROMIUM']) {
    if (process.platform !== 'linux' || process.arch !== 'x64')
      throw new Error('Set CHROMIUM to the path of a Chromium. The packages have one for Linux on x64 only.');
    const { default: chromium } = await import('@sparticuz/chromium');
    env['LD_LIBRARY_PATH'] = [unpackLibraries(), env['LD_LIBRARY_PATH']].filter(Boolean).join(':');
    env['CHROMIUM'] = await chromium.executablePath();
    env['FONTCONFIG_PATH'] ??= path.join(tmpdir(), 'fonts');
  }
  return { executablePath: env['CHROMIUM'] };
}
