import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';

/** What is left of a type while the code runs. The numbers are places among all shapes. */
export interface Shape {
  kinds: ('any' | 'string' | 'number' | 'boolean' | 'null' | 'list' | 'object')[];
  /** The empty text is one of its values. */
  blank?: boolean;
  entries?: number;
  fields?: Record<string, number>;
  required?: string[];
  /** The fields that a stored record may lack. */
  optional?: string[];
  /** The fields that hold a day. */
  days?: string[];
  /** What a map holds under any other key. */
  others?: number;
}

export interface Shapes {
  /** By a route's path, or by the name that `shapeOf` was given. */
  names: Record<string, number>;
  all: Shape[];
}

const ROOT = path.join(import.meta.dirname, '../..');
const KEPT = path.join(ROOT, '.generated/shapes.json');
const DERIVER = path.join(import.meta.dirname, 'derive-shapes.ts');

const read = (file: string): string => readFileSync(path.resolve(ROOT, file), 'utf8');
const markOf = (texts: string[]): string =>
  texts.reduce((hash, text) => hash.update(text), createHash('sha1').update(read(DERIVER))).digest('hex');

/** Several processes may start at once: each puts a whole file in place, and none reads half of one. */
export function keepShapes(shapes: Shapes, sources: Map<string, string>): void {
  const files = [...sources.keys()].map((file) => path.relative(ROOT, file));
  mkdirSync(path.dirname(KEPT), { recursive: true });
  writeFileSync(`${KEPT}.${process.pid}`, JSON.stringify({ files, mark: markOf([...sources.values()]), shapes }));
  renameSync(`${KEPT}.${process.pid}`, KEPT);
}

const kept = (): { files: string[]; mark: string; shapes: Shapes } => JSON.parse(read(KEPT));

function isCurrent(): boolean {
  try {
    const { files, mark } = kept();
    return mark === markOf(files.map(read));
  } catch {
    return false; // nothing is kept yet, or a source is gone
  }
}

/** The shapes of the sources as they are now. After a change the compiler reads them, in a process beside this one. */
export async function currentShapes(): Promise<Shapes> {
  if (!isCurrent()) await promisify(execFile)(process.execPath, [DERIVER]);
  return kept().shapes;
}

/** Vitest calls this once. Otherwise each of its processes would read the sources after a change. */
export async function setup(): Promise<void> {
  await currentShapes();
}
