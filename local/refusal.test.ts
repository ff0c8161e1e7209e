import { globSync } from 'node:fs';
import { REFUSALS } from '#local/refusal';

it('contains the refusals of all areas, with one message for each name', async () => {
  const files = globSync('src/**/server-refusals.ts');
  const lists = await Promise.all(
    files.map((file) => import(/* @vite-ignore */ `${process.cwd()}/${file}`) as Promise<Record<string, object>>),
  );
  expect(lists.length).toBeGreaterThan(10);
  for (const list of lists.flatMap((file) => Object.values(file))) expect(REFUSALS).toMatchObject(list);
});
