/*
 * Turns the drawings stored as a home's photos into web pages that act as its video and its
 * virtual tour. The room drawings are read back from the file store, given distinct ids and placed
 * inline in one page per kind, which is stored as a file in turn. Both pages move by CSS alone,
 * without scripts. The photos must have been stored before.
 */
import type { Services } from '#local/services';
import type { StoredPhoto, StoredProperty } from '../property-records.ts';
import { HEIGHT, WIDTH } from './drawings/shapes.ts';

/** How many seconds the video shows each room. */
const STAY = 4;

/** The properties that have a video or a virtual tour, by their key in the story. */
const FILMED: Record<string, readonly ('videos' | 'virtual_tour')[]> = {
  sumare: ['videos', 'virtual_tour'],
  aspicuelta: ['virtual_tour'],
  moema: ['videos'],
};

/** Makes a property's video and tour from its drawings and stores them, so that the demo needs no network. */
export function demoMedia(
  { files }: Pick<Services, 'files'>,
  home: string,
  photos: readonly StoredPhoto[],
): Partial<StoredProperty> {
  const kinds = FILMED[home];
  // The empty object can be spread into a property without changing it.
  if (!kinds) return {};
  // Floor plans and shared areas have other categories and stay out of the film and the tour.
  const rooms = photos
    .filter(({ category }) => category === 'photos')
    .map(({ url, image_key, description }, i): Room => {
      // The file's key is read from its url, and the base address is there because URL cannot
      // parse a relative one alone. In room 2, id="sky" then becomes id="r2sky" and url(#sky)
      // becomes url(#r2sky), so both still match.
      const drawing = files.get(image_key, new URL(url, 'http://demo').searchParams.get('key')!)!.content.toString();
      // The drawings share one page, so their gradients need different ids.
      return { name: description, drawing: drawing.replace(/id="|url\(#/g, `$&r${i}`) };
    });
  // Numbering goes on after the photos: with 7 photos, the video and the tour get 8 and 9.
  const multimidias = kinds.map((category, i) => ({
    db_id: photos.length + i + 1,
    category,
    url: files.put(
      `demo/homes/${home}-${category}.html`,
      'text/html',
      Buffer.from((category === 'videos' ? film : tour)(rooms)),
    ),
    position: 1,
    private: false,
    description: category === 'videos' ? 'Um passeio pelo imóvel' : 'Visite cômodo por cômodo',
  }));
  // Must be spread after shownBy, whose last_media counts the photos alone.
  return { multimidias, last_media: photos.length + kinds.length };
}

interface Room {
  name: string;
  drawing: string;
}

/**
 * Drawings start out invisible, and the style passed in reveals them. The replacement makes each
 * one fill the window by cropping, which works only while the drawings carry exactly this viewBox.
 */
const page = (style: string, body: string): string =>
  `<!doctype html><html lang="pt-BR"><meta charset="utf-8"><style>
    body { margin: 0; overflow: hidden; background: #132a3a; font: 600 14px system-ui, sans-serif }
    svg { position: fixed; inset: 0; width: 100vw; height: 100vh; opacity: 0 }
    ${style}</style>${body}</html>`.replaceAll(
    `viewBox="0 0 ${WIDTH} ${HEIGHT}"`,
    '$& preserveAspectRatio="xMidYMid slice"',
  );

function film(rooms: readonly Room[]): string {
  // A room's part of the cycle in percent. Five rooms make a cycle of 20 seconds and a share of
  // 20%: a room fades in over 0.4 seconds, stays until second 4 and fades out while the next
  // appears. The first wait is -1 second, so the page opens with a visible room.
  const share = 100 / rooms.length;
  return page(
    `div svg { animation: room ${rooms.length * STAY}s var(--wait) linear infinite }
    @keyframes room { 0% { opacity: 0; scale: 1 } 2%, ${share}% { opacity: 1 } ${share + 2}%, 100% { opacity: 0; scale: 1.12 } }`,
    rooms.map(({ drawing }, i) => `<div style="--wait: ${i * STAY - 1}s">${drawing}</div>`).join(''),
  );
}

/**
 * The chosen radio button reveals its drawing. It has to precede the drawing and the name in the
 * label, because ~ reaches later siblings only. Enlarging by 1.2 leaves 10% to spare on each side,
 * more than the 8.4% the picture drifts.
 */
function tour(rooms: readonly Room[]): string {
  return page(
    `nav { position: fixed; inset: auto 0 16px; display: flex; flex-wrap: wrap; justify-content: center; gap: 6px }
    span { position: relative; display: block; padding: 10px 14px; border-radius: 20px; background: #fff; color: #17242e; cursor: pointer }
    input { position: absolute; opacity: 0 }
    :checked ~ span { background: #23425a; color: #fff }
    svg { z-index: -1; transition: opacity .4s; animation: look 9s ease-in-out infinite alternate }
    :checked ~ svg { opacity: 1 }
    @keyframes look { from { transform: scale(1.2) translateX(7%) } to { transform: scale(1.2) translateX(-7%) } }`,
    `<nav>${rooms
      .map(
        ({ name, drawing }, i) =>
          `<label><input type="radio" name="room"${i ? '' : ' checked'}>${drawing}<span>${name}</span></label>`,
      )
      .join('')}</nav>`,
  );
}
