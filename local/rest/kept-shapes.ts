import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';

/** The description of a type for checks at run time. Numbers are indexes into `Shapes.all`. */
export interface Shape {
  kinds: ('any' | 'string' | 'number' | 'boolean' | 'null' | 'list' | 'object')[];
  /** Whether the type allows the empty string. */
  blank?: boolean;
  entries?: number;
  fields?: Record<string, number>;
  required?: string[];
  /** Optional fields. */
  optional?: string[];
  /** Fields of the type `Day`. */
  days?: string[];
  /** The type of all other keys, for maps. */
  others?: number;
}

export interface Shapes {
  /** The index of each shape, by a route's path or by the name passed to `shapeOf`. */
  names: Record<string, number>;
  all: Shape[];
}

const ROOT = path.join(import.meta.dirname, '../..');
const KEPT = path.join(ROOT, '.generated/shapes.json');
const DERIVER = path.join(import.meta.dirname, 'derive-shapes.ts');

const read = (file: string): string => readFileSync(path.resolve(ROOT, file), 'utf8');
const markOf = (texts: string[]): string =>
  texts.reduce((hash, text) => hash.update(text), createHash('sha1').update(read(DERIVER))).digest('hex');

/** Writes a new file and renames it, so that other processes never read an incomplete one. */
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
    return false; // there is no file yet, or a source was deleted
  }
}

/** Returns the shapes of the present sources. After a change, another process derives them with the compiler. */
export async function currentShapes(): Promise<Shapes> {
  if (!isCurrent()) await promisify(execFile)(process.execPath, [DERIVER]);
  return kept().shapes;
}

/** Vitest calls this once, so that its processes don't all derive the shapes. */
export async function setup(): Promise<void> {
  await currentShapes();
}
