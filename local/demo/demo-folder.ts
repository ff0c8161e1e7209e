import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createServer } from '#local/server';
import { agencyDay } from '#local/settings/agency-day';

const STORE = 'kavori.sqlite';
const newFolder = (): string => mkdtempSync(path.join(tmpdir(), 'kavori-demo-'));

async function writeStore(demoPassword: string): Promise<Buffer> {
  const folder = newFolder();
  const { app } = await createServer({ folder, demoPassword });
  await app.close();
  const store = readFileSync(path.join(folder, STORE));
  rmSync(folder, { recursive: true });
  return store;
}

const stores = new Map<string, Promise<Buffer>>();

/**
 * Creates a data folder with the demo records, for tests, walks and benches. Each process writes them only once a day:
 * they tell of the last and next weeks, and some tests move the clock.
 */
export async function demoFolder(password: string): Promise<string> {
  const key = `${agencyDay()} ${password}`;
  if (!stores.has(key)) stores.set(key, writeStore(password));
  const folder = newFolder();
  writeFileSync(path.join(folder, STORE), await stores.get(key)!);
  return folder;
}
