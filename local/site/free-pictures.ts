/*
 * Draws two numbered SVG pictures of each kind, stores them and lists them as site files. The list
 * is built when the returned function is first called and then reused.
 */
import { randomNumbers } from '#local/demo/book';
import { balcony, kitchen, livingRoom } from '#local/properties/demo/drawings/inside';
import { house, pool, tower } from '#local/properties/demo/drawings/outside';
import type { Services } from '#local/services';
import type { SiteFile } from '#site/files/site-file';

/**
 * Order matters: a kind's index goes into its random number, so 'casa-2' uses 1 * 10 + 2 = 12.
 */
const PICTURES = { predio: tower, casa: house, sala: livingRoom, cozinha: kitchen, varanda: balcony, piscina: pool };
const SINCE = '2025-01-01T00:00:00.000Z';

/** Pictures that all agencies may use on their sites. They are drawn on the first request. */
export function freePictures({ files }: Pick<Services, 'files'>): () => SiteFile[] {
  // Later calls share this same array, so callers must not change it.
  let drawn: SiteFile[] | undefined;
  return () =>
    (drawn ??= Object.entries(PICTURES).flatMap(([title, draw], kind) =>
      [1, 2].map((number): SiteFile => {
        const name = `${title}-${number}.svg`;
        const url = files.put(
          `free-pictures/${name}`,
          'image/svg+xml',
          Buffer.from(draw(randomNumbers(kind * 10 + number))),
        );
        return { name, type: 'image/svg+xml', date: SINCE, url, metadata: { title } };
      }),
    ));
}
