/*
 * Draws a fixed stock of pictures, stores them as SVG files and returns a function that picks a
 * set for a home. The type and bedrooms decide which scenes appear, and the seed decides which
 * picture of each scene and, for flats, which scene comes first. Properties share the stored
 * files, so many of them cost no further drawing.
 */
import { randomNumbers } from '#local/demo/book';
import type { Services } from '#local/services';
import { balcony, bathroom, bedroom, kitchen, livingRoom, office } from './drawings/inside.ts';
import { house, pool, shop, tower } from './drawings/outside.ts';
import { plan } from './drawings/plan.ts';
import type { Random } from './drawings/shapes.ts';
import type { StoredPhoto } from '../property-records.ts';

/** The function that draws each scene, how many pictures to draw, and their caption. */
const SCENES = {
  tower: [tower, 14, 'Fachada'],
  house: [house, 8, 'Fachada'],
  shop: [shop, 4, 'Fachada'],
  living: [livingRoom, 12, 'Sala'],
  kitchen: [kitchen, 8, 'Cozinha'],
  bedroom: [bedroom, 12, 'Quarto'],
  bathroom: [bathroom, 5, 'Banheiro'],
  balcony: [balcony, 6, 'Varanda'],
  office: [office, 5, 'Salão'],
  pool: [pool, 5, 'Piscina'],
} satisfies Record<string, [draw: (random: Random) => string, count: number, caption: string]>;

type Scene = keyof typeof SCENES;

/** The first photo of apartments varies. Otherwise lists would only show façades. */
const FIRST: readonly Scene[] = ['living', 'tower', 'balcony', 'living', 'kitchen', 'tower', 'bedroom'];

interface Home {
  type: string;
  bedrooms: number;
}

/**
 * The keys are the results of kindOf, and the order of the scenes is the order of the photos.
 */
const SHOWN: Record<string, Scene[]> = {
  flat: ['tower', 'living', 'kitchen', 'bedroom', 'bathroom', 'balcony'],
  house: ['house', 'living', 'kitchen', 'bedroom', 'bathroom'],
  shop: ['shop', 'office', 'bathroom'],
  office: ['tower', 'office', 'bathroom'],
  building: ['tower', 'pool', 'living', 'kitchen', 'balcony'],
};

/** Draws the demo's photos once. The result chooses some for a property, the same ones for the same seed. */
export function demoPhotos({ files }: Pick<Services, 'files'>): (home: Home, seed: number) => StoredPhoto[] {
  const keep = (name: string, drawing: string): { url: string; image_key: string } => {
    const image_key = `demo/homes/${name}.svg`;
    return { image_key, url: files.put(image_key, 'image/svg+xml', Buffer.from(drawing)) };
  };
  const kept = new Map<string, { url: string; image_key: string }>();
  // The seed of each drawing depends on its number and the length of its scene's name, so renaming
  // a scene can change its pictures.
  for (const [scene, [draw, count]] of Object.entries(SCENES))
    for (let i = 0; i < count; i++)
      kept.set(`${scene}-${i}`, keep(`${scene}-${i}`, draw(randomNumbers(i * 31 + scene.length))));
  // Plan 0 is for studios and the others go by bedrooms, so a home may have at most 4.
  for (let i = 0; i <= 4; i++) kept.set(`plan-${i}`, keep(`plan-${i}`, plan(i)));

  return ({ type, bedrooms }, seed) => {
    const kind = kindOf(type, bedrooms);
    const first = kind === 'flat' ? [FIRST[seed % FIRST.length]!] : [];
    // The opening scene is taken out of its usual place to avoid repeating it. Seed 2 opens a flat
    // with the balcony, followed by tower, living room, kitchen, bedroom and bathroom.
    const rooms = [...first, ...SHOWN[kind]!.filter((scene) => !first.includes(scene))];
    // A home with five bedrooms shows three of them, one with none shows none.
    const scenes = rooms.flatMap((scene) =>
      scene === 'bedroom' ? Array<Scene>(Math.min(bedrooms, 3)).fill(scene) : [scene],
    );
    const photos = scenes.map((scene, i): Omit<StoredPhoto, 'db_id' | 'position'> => {
      const [, count, description] = SCENES[scene];
      // For seed 2, the second photo of a flat is a tower: (10 + 3) % 14 gives tower-13.
      // Successive bedrooms lie 3 apart among 12, so they differ.
      const name = `${scene}-${(seed * 5 + i * 3) % count}`;
      return {
        ...kept.get(name)!,
        image_name: `${name}.svg`,
        description,
        category: scene === 'pool' ? 'Áreas comuns' : 'photos',
        private: false,
      };
    });
    if (bedrooms) {
      const name = `plan-${type === 'Studio' ? 0 : bedrooms}`;
      photos.push({
        ...kept.get(name)!,
        image_name: `${name}.svg`,
        description: 'Planta',
        category: 'Plantas',
        private: false,
      });
    }
    // Positions count within a category, while db_id runs through the whole list. After six room
    // photos, the plan has db_id 7 and position 1.
    const places = new Map<string, number>();
    return photos.map((photo, i) => {
      const position = (places.get(photo.category) ?? 0) + 1;
      places.set(photo.category, position);
      return { ...photo, db_id: i + 1, position };
    });
  };
}

function kindOf(type: string, bedrooms: number): string {
  // Comes first because a building is passed with no bedrooms and would otherwise count as an
  // office.
  if (type === 'building') return 'building';
  if (type === 'Loja') return 'shop';
  if (!bedrooms) return 'office';
  return type === 'Casa' || type === 'Sobrado' ? 'house' : 'flat';
}
