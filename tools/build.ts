import { spawn } from 'node:child_process';
import { hash } from 'node:crypto';
import { once } from 'node:events';
import { copyFileSync, existsSync, globSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { build as bundle } from 'esbuild';
import { mergeChunks } from '#tools/chunks';
import { mergeTexts } from '#tools/texts';

export const CLIENT = 'dist/client';
/** The client with an additional page that shows all widgets. */
export const SHOWCASE = 'dist/showcase';
/** Lies in the client's folder, so that it goes when another build replaces the client. */
const MARK = `${CLIENT}/built-from`;
const INPUTS = ['src/**/*', 'tools/*.ts', 'package-lock.json', 'angular.json', 'tsconfig*.json'];

/** The time of the latest change in these files. One may disappear meanwhile. */
export const latestChange = (files: string[]): number =>
  Math.max(...globSync(files).map((file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0));

/** The time of the latest change in the build's input. */
function newestChange(): string {
  return `${latestChange(INPUTS)} ${settingsBlock()}`;
}

/** The JSON from the file in KAVORI_SETTINGS, escaped for a script block. */
function settingsBlock(): string {
  const file = process.env['KAVORI_SETTINGS'];
  return file ? JSON.stringify(JSON.parse(readFileSync(file, 'utf8'))).replace(/</g, '\\u003c') : '{}';
}

type Tell = (line: string) => void;

/** Compiles the client. Reports the elapsed time, because the compiler reports no progress. */
async function compile(configuration: string, tell?: Tell): Promise<void> {
  const started = Date.now();
  const clock = setInterval(() => tell?.(`      ${Math.round((Date.now() - started) / 1000)} s`), 10_000);
  const compiler = spawn('ng', ['build', '--progress=false', `--configuration=${configuration}`], {
    stdio: ['ignore', 'ignore', 'inherit'],
    shell: process.platform === 'win32',
  });
  const [status] = await once(compiler, 'close').finally(() => clearInterval(clock));
  if (status !== 0) throw new Error('The client could not be built.');
}

export async function build(folder = CLIENT, tell?: Tell): Promise<void> {
  const from = newestChange();
  tell?.('  1/3 the texts');
  mergeTexts();
  tell?.('  2/3 the screens, which take about a minute');
  await compile(folder === SHOWCASE ? 'showcase' : 'production', tell);
  tell?.('  3/3 what lets it open without a connection');
  const page = path.join(folder, 'index.html');
  writeFileSync(
    page,
    readFileSync(page, 'utf8')
      .replace('<html', `<html data-texts="${markTexts(folder)}"`)
      .replace(/(<script type="application\/json" id="settings">)[^<]*/, (_, tag: string) => tag + settingsBlock()),
  );
  await mergeChunks(folder);
  await buildWorker(folder);
  compress(folder);
  if (folder === CLIENT) writeFileSync(MARK, from);
}

/** Builds the client unless it is up to date. */
export async function buildIfNeeded(): Promise<void> {
  if (existsSync(MARK) && readFileSync(MARK, 'utf8') === newestChange()) return;
  console.log('Building the client…');
  await build(CLIENT, console.log);
}

/**
 * Copies the language files to names with a hash of their content, which the client reads: caches may keep an old file
 * under the plain name.
 */
function markTexts(folder: string): string {
  const files = globSync(`${folder}/assets/i18n/*.json`).sort();
  const content = Buffer.concat(files.map((file) => readFileSync(file)));
  const mark = `-${hash('sha256', content).slice(0, 8).toUpperCase()}`;
  for (const file of files) copyFileSync(file, file.replace(/\.json$/, `${mark}.json`));
  return mark;
}

/** The files that the service worker caches for use without a connection. */
export const filesToKeep = (folder = CLIENT): string[] =>
  globSync('**/*.*', { cwd: folder })
    .map((file) => file.replaceAll(path.sep, '/'))
    .filter(
      (file) =>
        !/\.(map|txt|gz)$|^service-worker|^legal|^assets\/i18n\/\w+\.json$|^build\/flags(?!.*\/(br|pt|us)\.svg)/.test(
          file,
        ),
    );

/** Writes the list of files into the service worker, so that the worker changes with each of them. */
async function buildWorker(folder: string): Promise<void> {
  const files = filesToKeep(folder);
  const version = String(Math.round(Math.max(...files.map((file) => statSync(path.join(folder, file)).mtimeMs))));
  await bundle({
    entryPoints: ['src/worker/service-worker.ts'],
    outfile: path.join(folder, 'service-worker.js'),
    bundle: true,
    minify: true,
    target: 'es2022',
    define: {
      BUILD_FILES: JSON.stringify(files),
      BUILD_VERSION: JSON.stringify(version),
    },
  });
}

/** Writes compressed copies beside code and texts, for the server to send. */
function compress(folder: string): void {
  for (const file of globSync(`${folder}/**/*.{js,css,json}`))
    writeFileSync(`${file}.gz`, gzipSync(readFileSync(file)));
}

if (import.meta.main) await build(process.argv[2] === 'showcase' ? SHOWCASE : CLIENT);
