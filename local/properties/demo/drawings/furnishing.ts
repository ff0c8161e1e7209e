/*
 * Builds the SVG pieces that the interior scenes share: the empty room, windows with a city view,
 * plants, pictures and lamps. Each piece comes back as markup text, and later text paints over
 * earlier text, so the order of the joined strings decides what stands in front. Gradients are
 * reached by id: room returns its own definitions beside its content, while a scene with a window
 * must add SKY to its definitions. The colours come from one Tones set, passed in by the scene.
 */
import { circle, ellipse, fade, HEIGHT, line, one, path, type Random, rect, repeat, shape, WIDTH } from './shapes.ts';
import { skyline } from './outside.ts';

interface Tones {
  wall: [light: string, shade: string];
  floor: [far: string, near: string];
  wood: string;
  dark: string;
  cloth: string;
  accent: string;
}

export const TONES: readonly Tones[] = [
  {
    wall: ['#F4F1EB', '#E6E0D6'],
    floor: ['#C9A582', '#B58D68'],
    wood: '#A97F5B',
    dark: '#5A4636',
    cloth: '#8FA6B2',
    accent: '#C9795B',
  },
  {
    wall: ['#EDF0EE', '#DAE0DC'],
    floor: ['#BFA88E', '#A68D72'],
    wood: '#94745A',
    dark: '#3D4B44',
    cloth: '#7C9484',
    accent: '#D9A860',
  },
  {
    wall: ['#F2EEEA', '#E2D9D1'],
    floor: ['#D3BB9E', '#BEA284'],
    wood: '#B98F69',
    dark: '#4A4F5A',
    cloth: '#B9A89A',
    accent: '#4F7286',
  },
  {
    wall: ['#E9EDF1', '#D5DDE4'],
    floor: ['#B99877', '#9F7D5D'],
    wood: '#8B6848',
    dark: '#33475B',
    cloth: '#D8CFC2',
    accent: '#C98B6B',
  },
  {
    wall: ['#F5EFE6', '#E9DDCC'],
    floor: ['#D8CDBF', '#C3B6A5'],
    wood: '#B4875C',
    dark: '#5C5148',
    cloth: '#9C8F86',
    accent: '#5F8574',
  },
];
export const GREENS = ['#4F7F5B', '#5E8F62', '#3F6F55'];
const HORIZON = 282;

/** Draws the wall, the floor and the light. */
export function room(tones: Tones, tiled = false): [definitions: string, content: string] {
  // The lines spread from the horizon to the bottom edge to give depth: tile joints go from 62
  // apart to 118, boards from 52 to 104, with the middle one upright at x 300. Cross joints lie at
  // 296, 317, 356 and 413, each gap wider than the last.
  const boards = tiled
    ? repeat(13, (i) =>
        line(300 + (i - 6) * 62, HORIZON, 300 + (i - 6) * 118, HEIGHT, '#FFFFFF', 1.2, 'opacity=".45"'),
      ) +
      repeat(4, (i) =>
        line(
          0,
          HORIZON + 14 + i * i * 9 + i * 12,
          WIDTH,
          HORIZON + 14 + i * i * 9 + i * 12,
          '#FFFFFF',
          1.2,
          'opacity=".45"',
        ),
      )
    : repeat(15, (i) =>
        line(300 + (i - 7) * 52, HORIZON, 300 + (i - 7) * 104, HEIGHT, tones.dark, 0.8, 'opacity=".18"'),
      );
  return [
    fade('wall', ...tones.wall) + fade('floor', ...tones.floor),
    rect(0, 0, WIDTH, HORIZON, 'url(#wall)') +
      rect(0, HORIZON, WIDTH, HEIGHT - HORIZON, 'url(#floor)') +
      boards +
      rect(0, HORIZON - 7, WIDTH, 7, '#FFFFFF', 0, 'opacity=".8"'),
  ];
}

export const SKY = fade('sky', '#A7CBE0', '#EEF3F1');

/**
 * The id must be unique within a picture, since the clip is looked up by it. The skyline's ground
 * of 208 lands 8 below the window's lower edge after the shift, so the clip hides the feet of the
 * towers. It also cuts the bushes, whose centres sit 6 below that edge.
 */
export function view(random: Random, x: number, y: number, width: number, height: number, id: string): string {
  return (
    `<clipPath id="${id}">${rect(x, y, width, height, '#000')}</clipPath>` +
    rect(x - 5, y - 5, width + 10, height + 10, '#FFFFFF') +
    `<g clip-path="url(#${id})">${rect(x, y, width, height, 'url(#sky)')}<g transform="translate(0 ${y + height - 200})">${skyline(random, 208, '#7E9BAD', 0.55)}</g>` +
    `${repeat(6, (i) => circle(x + i * (width / 5), y + height + 6, 20, GREENS[i % 3]!))}</g>`
  );
}

/** Draws a tall window with curtains and sunlight on the floor. */
export function bigWindow(random: Random, x: number, width: number, curtain: string): string {
  const top = 46;
  const height = HORIZON - 8 - top;
  // Each curtain is 30 wide and overlaps the glass by 4, which hides the side edges of the view.
  // The folds fall at 5, 12, 19 and 26 from its left side.
  const cloth = (left: number): string =>
    rect(left, top - 10, 30, height + 14, curtain, 2, 'opacity=".92"') +
    repeat(4, (i) => line(left + 5 + i * 7, top - 8, left + 5 + i * 7, top + height, '#000000', 1.4, 'opacity=".07"'));
  return (
    view(random, x, top, width, height, 'view') +
    line(x + width / 2, top, x + width / 2, top + height, '#FFFFFF', 5) +
    line(x + width / 2, top, x + width / 2, top + height, '#C8CDCE', 1) +
    line(x - 34, top - 11, x + width + 34, top - 11, '#8B8378', 3) +
    cloth(x - 26) +
    cloth(x + width - 4) +
    shape(
      [
        [x + 6, HORIZON],
        [x + width - 6, HORIZON],
        [x + width + 46, HEIGHT],
        [x + 20, HEIGHT],
      ],
      '#FFFFFF',
      'opacity=".2"',
    )
  );
}

export const shadow = (x: number, y: number, width: number): string =>
  ellipse(x, y, width, 6, '#2B2520', 'opacity=".16"');

export function plant(random: Random, x: number, ground: number, size: number): string {
  const green = one(random, GREENS);
  // Nine leaves fan out from -80 to 80 degrees in steps of 20, with lengths cycling through 0.8,
  // 0.96 and 1.12 of the size. Each is drawn upright from the origin, turned there and then moved,
  // so all share one base. That base lies just below the rim, and the pot painted afterwards
  // covers it.
  const leaves = repeat(9, (i) => {
    const turn = -80 + i * 20;
    const long = size * (0.8 + (i % 3) * 0.16);
    return path(
      `M0 0 Q${long * 0.16} ${-long * 0.5} 0 ${-long} Q${-long * 0.16} ${-long * 0.5} 0 0Z`,
      i % 2 ? green : '#6F9B66',
      `transform="translate(${x} ${ground - size * 0.4}) rotate(${turn})"`,
    );
  });
  return (
    shadow(x, ground, size * 0.34) +
    leaves +
    shape(
      [
        [x - size * 0.22, ground - size * 0.44],
        [x + size * 0.22, ground - size * 0.44],
        [x + size * 0.16, ground],
        [x - size * 0.16, ground],
      ],
      '#D9CDBF',
    )
  );
}

export function art(random: Random, x: number, y: number, width: number, height: number, tones: Tones): string {
  // All three motifs are built before one is picked. Some paths write a minus sign straight before
  // a number, so width and height must be positive or the path data would hold two signs.
  const inner = one(random, [
    circle(x + width / 2, y + height * 0.44, Math.min(width, height) * 0.24, tones.accent) +
      path(`M${x + 6} ${y + height - 8} q${width * 0.3} -${height * 0.34} ${width - 12} 0Z`, tones.cloth),
    rect(x + width * 0.2, y + height * 0.2, width * 0.3, height * 0.5, tones.accent) +
      rect(x + width * 0.42, y + height * 0.36, width * 0.36, height * 0.42, tones.cloth, 0, 'opacity=".85"'),
    path(
      `M${x + width * 0.5} ${y + height * 0.82} q-${width * 0.3} -${height * 0.3} 0 -${height * 0.62} q${width * 0.3} ${height * 0.32} 0 ${height * 0.62}Z`,
      GREENS[0]!,
    ),
  ]);
  return (
    rect(x + 2, y + 3, width, height, '#000000', 0, 'opacity=".1"') +
    rect(x, y, width, height, tones.dark) +
    rect(x + 3, y + 3, width - 6, height - 6, '#FBF9F5') +
    inner
  );
}

/**
 * The curve's control point at length - 16 puts the top of the shade at about length + 0.5, right
 * where the cord ends.
 */
export const pendant = (x: number, length: number, color: string): string =>
  line(x, 0, x, length, '#6B6660', 1.4) +
  path(`M${x - 17} ${length + 17} Q${x} ${length - 16} ${x + 17} ${length + 17}Z`, color) +
  ellipse(x, length + 17, 12, 2.6, '#FFF1CC');
