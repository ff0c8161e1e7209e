/*
 * Draws the outdoor scenes of a listing, a block of flats, a house, a shop and a pool, and the
 * city skyline that windows and the balcony reuse. Each scene picks its colours, works out
 * positions from a ground line and joins shapes from back to front: sky, clouds or skyline,
 * building, ground, then plants. Gradients are defined in the first argument of picture and used
 * by id in the second, so the names must agree. Random numbers are used up in the order of the
 * calls, so a reordering can change a scene.
 */
import {
  between,
  circle,
  ellipse,
  fade,
  HEIGHT,
  line,
  one,
  path,
  picture,
  type Random,
  rect,
  repeat,
  shape,
  WIDTH,
} from './shapes.ts';

const SKIES: [high: string, low: string][] = [
  ['#7FB2D6', '#E4F0F6'],
  ['#8FB9D3', '#F5EBDD'],
  ['#6FA3CB', '#DCEBF3'],
  ['#A9BFD4', '#F6E3D3'],
];
const WALLS: [light: string, shade: string, trim: string][] = [
  ['#F3EFE8', '#DAD2C6', '#8A6B52'],
  ['#E9EDEF', '#CBD4D9', '#4F6878'],
  ['#EFE3D3', '#D8C4AC', '#6B5A4A'],
  ['#DDE4E0', '#BCC9C2', '#49665B'],
  ['#F2E8E4', '#DBC6BE', '#91574A'],
  ['#E6E3DE', '#C4BFB7', '#3D4B57'],
];
const GREENS = ['#4F7F5B', '#5E8F62', '#3F6F55', '#6F9B66', '#7FA56B'];

const tree = (random: Random, x: number, ground: number, size: number): string => {
  const green = one(random, GREENS);
  // The size scales everything, but the tree is taller than it: the crown starts 1.5 sizes above
  // the ground and its top circle reaches 2.24, so a size of 50 gives a tree 112 high. The pale
  // circle comes last, as a highlight on the leaves.
  const crown = ground - size * 1.5;
  return (
    ellipse(x, ground + 1, size * 0.7, size * 0.12, '#1F2F36', 'opacity=".15"') +
    path(
      `M${x - size * 0.07} ${ground} L${x - size * 0.04} ${crown} L${x + size * 0.04} ${crown} L${x + size * 0.07} ${ground}Z`,
      '#7A5C45',
    ) +
    circle(x - size * 0.32, crown + size * 0.1, size * 0.42, green) +
    circle(x + size * 0.34, crown + size * 0.14, size * 0.4, green) +
    circle(x, crown - size * 0.22, size * 0.52, green) +
    circle(x - size * 0.14, crown - size * 0.34, size * 0.28, '#FFFFFF', 'opacity=".12"')
  );
};

/**
 * The opacity sits on the group and not on the ellipses, so the places where they overlap don't
 * look denser than the rest.
 */
const cloud = (x: number, y: number, size: number): string =>
  `<g fill="#FFFFFF" opacity=".7">${ellipse(x, y, size, size * 0.28, '#FFFFFF')}${ellipse(x - size * 0.3, y - size * 0.2, size * 0.4, size * 0.28, '#FFFFFF')}${ellipse(x + size * 0.25, y - size * 0.26, size * 0.45, size * 0.34, '#FFFFFF')}</g>`;

/** The city in the background, in a pale colour. */
export function skyline(random: Random, ground: number, color: string, opacity = 0.35): string {
  // Starts left of the edge so that the first tower can be cut by it. The loop ends because each
  // step moves right: the narrowest tower of 26 with the smallest gap of -4 still advances 22.
  // Lower bounds that add up to zero or less could keep it from ending.
  let x = -20;
  let towers = '';
  while (x < WIDTH) {
    const width = between(random, 26, 62);
    const height = between(random, 40, 150);
    towers += rect(x, ground - height, width, height, color);
    if (random() < 0.3) towers += line(x + width / 2, ground - height - 16, x + width / 2, ground - height, color, 2);
    // A negative gap lets neighbours overlap; as the opacity is set once on the whole group, no
    // darker strip shows there.
    x += width + between(random, -4, 12);
  }
  return `<g opacity="${opacity}">${towers}</g>`;
}

/**
 * The pavement is 24 deep and the road starts below it. Scenes that plant trees at ground + 8 rely
 * on this depth to keep the trunks off the road.
 */
const street = (ground: number): string =>
  rect(0, ground, WIDTH, HEIGHT - ground, '#C9CCCB') +
  rect(0, ground, WIDTH, 5, '#E3E4E1') +
  rect(0, ground + 24, WIDTH, HEIGHT - ground - 24, '#7F8890') +
  repeat(7, (i) => rect(i * 96 + 12, ground + 43, 44, 3, '#E9ECEC', 1, 'opacity=".8"'));

/** An apartment building, seen from across the street. */
export function tower(random: Random): string {
  const [high, low] = one(random, SKIES);
  const [light, shade, trim] = one(random, WALLS);
  const ground = 340;
  const floors = 7 + Math.floor(random() * 4);
  const columns = 4 + Math.floor(random() * 2);
  const width = columns * 52;
  const left = (WIDTH - width) / 2 + between(random, -50, 30);
  const step = 27;
  // Seven to ten floors put the top between y 117 and 36, and the box on the roof rises 20 higher,
  // to 16 at most. An eleventh floor would push it out of the picture. The 34 leaves space for the
  // ground floor, which is 32 high.
  const top = ground - 34 - floors * step;
  const glass = one(random, ['#8FB3C7', '#7C9FB3', '#A5C0CC']);
  const balconies = random() < 0.7;
  // Balconies form a checkerboard, because column and row must both be even or both odd. A lit
  // window takes one random number in every cell, while the plant takes one only where there is a
  // balcony, so the balconies choice also affects what is drawn later.
  const floor = (row: number): string =>
    repeat(columns, (column) => {
      const x = left + column * 52;
      const y = top + row * step;
      const lit = random() < 0.14;
      const balcony = balconies && column % 2 === row % 2;
      return (
        rect(x + 9, y + 6, 34, 15, lit ? '#F3D9A0' : glass) +
        shape(
          [
            [x + 9, y + 21],
            [x + 24, y + 6],
            [x + 32, y + 6],
            [x + 17, y + 21],
          ],
          '#FFFFFF',
          'opacity=".22"',
        ) +
        line(x + 26, y + 6, x + 26, y + 21, light, 1.4) +
        (balcony
          ? rect(x + 4, y + 21, 44, 3, shade) +
            rect(x + 5, y + 13, 42, 9, '#E8F1F4', 0, 'opacity=".55"') +
            line(x + 5, y + 13, x + 47, y + 13, trim, 1.2) +
            (random() < 0.4 ? circle(x + 11, y + 13, 4, one(random, GREENS)) : '')
          : '')
      );
    });
  // The side wall starts 12 lower than the front and is 26 wide, which gives the block its depth.
  // The right-hand tree begins at least 52 from the front to stay clear of it. The three ground
  // floor panes each take a third of the width less 14 on both sides.
  return picture(
    fade('sky', high, low) + fade('wall', light, shade),
    rect(0, 0, WIDTH, HEIGHT, 'url(#sky)') +
      cloud(between(random, 60, 160), between(random, 40, 80), 46) +
      cloud(between(random, 420, 540), between(random, 50, 110), 36) +
      skyline(random, ground, '#6E8CA0') +
      shape(
        [
          [left + width, top],
          [left + width + 26, top + 12],
          [left + width + 26, ground],
          [left + width, ground],
        ],
        shade,
      ) +
      rect(left, top, width, ground - top, 'url(#wall)') +
      rect(left - 4, top - 7, width + 8, 8, trim) +
      rect(left + width * 0.36, top - 20, width * 0.26, 14, shade) +
      repeat(floors, floor) +
      rect(left, ground - 32, width, 32, trim) +
      repeat(3, (i) =>
        rect(left + 14 + i * (width / 3), ground - 26, width / 3 - 28, 26, '#DDE9EC', 2, 'opacity=".75"'),
      ) +
      rect(left + width / 2 - 40, ground - 37, 80, 5, light) +
      street(ground) +
      tree(random, left - between(random, 34, 60), ground + 8, between(random, 34, 46)) +
      tree(random, left + width + between(random, 52, 84), ground + 8, between(random, 38, 52)) +
      repeat(5, (i) => circle(left + 8 + i * 9, ground - 2, 7, GREENS[i % 5]!)),
  );
}

export function house(random: Random): string {
  const [high, low] = one(random, SKIES);
  const [light, shade, trim] = one(random, WALLS);
  const ground = 318;
  const roof = one(random, ['#A5583F', '#8C4A38', '#5B6570', '#B46A4A']);
  const flat = random() < 0.4;
  const left = between(random, 120, 160);
  const glass = '#9DBCCB';
  // Four layers in a fixed order: a frame 3 larger on each side, the glass, a slanted reflection
  // and the middle bar. The frame is a full rectangle, so painting it later would hide the glass.
  const opening = (x: number, y: number, width: number, height: number): string =>
    rect(x - 3, y - 3, width + 6, height + 6, trim) +
    rect(x, y, width, height, glass) +
    shape(
      [
        [x, y + height],
        [x + width * 0.45, y],
        [x + width * 0.65, y],
        [x + width * 0.2, y + height],
      ],
      '#FFFFFF',
      'opacity=".25"',
    ) +
    line(x + width / 2, y, x + width / 2, y + height, trim, 2);
  // Both forms reach 2 below the top of the main wall, which is painted next and closes the joint:
  // the flat one ends at 208 over a wall from 206, the roof at 190 over one from 188. These
  // heights have to change in pairs with those in the wall below.
  const upper = flat
    ? rect(left + 40, 128, 210, 80, 'url(#wall)') +
      rect(left + 30, 120, 232, 10, trim) +
      opening(left + 62, 146, 70, 42) +
      opening(left + 160, 146, 66, 42)
    : shape(
        [
          [left - 16, 190],
          [left + 60, 112],
          [left + 252, 112],
          [left + 328, 190],
        ],
        roof,
      ) +
      repeat(5, (i) =>
        line(left + 2 + i * 3 - i * 0, 176 - i * 14, left + 310 - i * 3, 176 - i * 14, '#FFFFFF', 1, 'opacity=".12"'),
      ) +
      rect(left + 210, 84, 22, 42, shade);
  // The garden path and the drive start at the exact edges of the door and the garage, 134 to 176
  // and 196 to 294 from the left, and widen towards the viewer. They follow the grass, which would
  // otherwise cover them. The bushes step through the greens by two, 0, 2, 4, 1, 3, so neighbours
  // differ.
  return picture(
    fade('sky', high, low) + fade('wall', light, shade) + fade('grass', '#8FB374', '#6F9A60'),
    rect(0, 0, WIDTH, HEIGHT, 'url(#sky)') +
      cloud(120, 66, 48) +
      cloud(460, 50, 38) +
      skyline(random, 240, '#7F9AA8', 0.22) +
      repeat(9, (i) => circle(i * 78 - 10, 262, between(random, 34, 52), GREENS[i % 5]!, 'opacity=".75"')) +
      tree(random, left - 56, ground + 4, 58) +
      upper +
      rect(left, flat ? 206 : 188, 312, ground - (flat ? 206 : 188), 'url(#wall)') +
      (flat ? rect(left - 12, 200, 336, 9, trim) : '') +
      opening(left + 24, 226, 84, 52) +
      rect(left + 134, 222, 42, ground - 222, trim, 1) +
      circle(left + 168, 274, 2.4, '#F1E2B8') +
      rect(left + 196, 228, 98, ground - 228, shade) +
      repeat(6, (i) => line(left + 196, 240 + i * 14, left + 294, 240 + i * 14, trim, 1, 'opacity=".35"')) +
      rect(0, ground, WIDTH, HEIGHT - ground, 'url(#grass)') +
      shape(
        [
          [left + 134, ground],
          [left + 176, ground],
          [left + 214, HEIGHT],
          [left + 90, HEIGHT],
        ],
        '#D9D3C7',
      ) +
      shape(
        [
          [left + 196, ground],
          [left + 294, ground],
          [left + 386, HEIGHT],
          [left + 238, HEIGHT],
        ],
        '#C3C2BC',
      ) +
      repeat(6, (i) => circle(left + 14 + i * 19, ground - 3, 10, GREENS[(i * 2) % 5]!)) +
      repeat(5, (i) => circle(left + 18 + i * 22, ground - 8, 2.6, one(random, ['#F4D7D0', '#F7EDC9', '#E8A598']))) +
      tree(random, WIDTH - between(random, 40, 70), ground + 18, 66),
  );
}

export function shop(random: Random): string {
  const [high, low] = one(random, SKIES);
  const [light, shade, trim] = one(random, WALLS);
  // Walls, panes and door are measured from this line, but shelves, goods and lamps have fixed
  // heights and would not follow if it changed.
  const ground = 334;
  const awning = one(random, ['#3F6B8E', '#A5583F', '#49665B', '#C08A3E']);
  // The twelve awning stripes are 37.7 wide at the top and 39 at the bottom, where they repeat
  // every 38.4, so they overlap slightly and leave no gap. They span the sign above from 74 to
  // about 526. Painted after the panes, they cover the upper 10 of the glass. The goods in the
  // windows reuse the awning's colour.
  return picture(
    fade('sky', high, low) + fade('wall', light, shade) + fade('inside', '#F6E3BE', '#D9B98A'),
    rect(0, 0, WIDTH, HEIGHT, 'url(#sky)') +
      rect(50, 44, 500, ground - 44, 'url(#wall)') +
      rect(42, 36, 516, 10, trim) +
      repeat(
        4,
        (i) =>
          rect(86 + i * 114, 66, 74, 62, '#9DBCCB') +
          line(123 + i * 114, 66, 123 + i * 114, 128, light, 2.5) +
          rect(82 + i * 114, 128, 82, 5, shade),
      ) +
      rect(74, 156, 452, 26, trim, 2) +
      rect(230, 165, 140, 8, light, 4, 'opacity=".9"') +
      rect(84, 200, 196, ground - 212, 'url(#inside)') +
      rect(350, 200, 166, ground - 212, 'url(#inside)') +
      repeat(
        3,
        (i) =>
          rect(100 + i * 56, 262, 42, 4, '#8A6B52') +
          rect(106 + i * 56, 242, 12, 20, awning, 2) +
          rect(122 + i * 56, 248, 12, 14, '#F3EFE8', 2),
      ) +
      repeat(3, (i) => circle(116 + i * 62, 226, 6, '#FFF6DF')) +
      repeat(
        2,
        (i) =>
          rect(370 + i * 70, 256, 52, 5, '#8A6B52') +
          rect(376 + i * 70, 234, 16, 22, '#F3EFE8', 2) +
          rect(398 + i * 70, 240, 14, 16, awning, 2),
      ) +
      rect(292, 206, 46, ground - 206, trim) +
      rect(298, 212, 34, ground - 224, '#CFE0E6') +
      repeat(12, (i) =>
        shape(
          [
            [74 + i * 37.7, 182],
            [111.7 + i * 37.7, 182],
            [108 + i * 38.4, 210],
            [69 + i * 38.4, 210],
          ],
          i % 2 ? '#F7F3EA' : awning,
        ),
      ) +
      street(ground) +
      tree(random, 30, ground + 8, 48) +
      rect(534, ground - 18, 22, 20, trim, 2) +
      circle(545, ground - 26, 14, GREENS[1]!),
  );
}

export function pool(random: Random): string {
  const [high, low] = one(random, SKIES);
  const [light, shade, trim] = one(random, WALLS);
  const cushion = one(random, ['#E8A598', '#F2D49B', '#A8C5D6']);
  // The y is the level of the seat and not of the ground: the legs end 15 lower. At y 244 they
  // stand at 259, on the deck and above the pool's rim at 270.
  const lounger = (x: number, y: number): string =>
    ellipse(x + 30, y + 15, 44, 5, '#1F2F36', 'opacity=".12"') +
    rect(x, y + 4, 62, 5, '#A9825F', 2) +
    rect(x + 2, y - 1, 42, 6, cushion, 3) +
    shape(
      [
        [x + 42, y + 4],
        [x + 66, y - 16],
        [x + 70, y - 13],
        [x + 50, y + 5],
      ],
      cushion,
    ) +
    rect(x + 6, y + 8, 3, 7, '#8A6B52') +
    rect(x + 50, y + 8, 3, 7, '#8A6B52');
  // The water lies inside a larger pale shape, and the strip left showing is the rim, so the two
  // outlines have to change together. Deck joints are 62 apart at the back and 90 at the front for
  // depth. In each ripple the second half mirrors the first, so it rises and then dips. The
  // parasol's cover comes after its pole and hides the top of it; both share a middle near x 330,
  // between the loungers.
  return picture(
    fade('sky', high, low) + fade('water', '#8ED0DA', '#4FA7BD') + fade('wall', light, shade),
    rect(0, 0, WIDTH, HEIGHT, 'url(#sky)') +
      skyline(random, 210, '#6E8CA0', 0.3) +
      rect(380, 24, 190, 190, 'url(#wall)') +
      repeat(6, (row) => repeat(4, (column) => rect(394 + column * 44, 38 + row * 28, 30, 16, '#9DBCCB'))) +
      repeat(10, (i) => circle(i * 66, 214, between(random, 22, 36), GREENS[i % 5]!)) +
      rect(0, 226, WIDTH, HEIGHT - 226, '#E7DDCB') +
      repeat(8, (i) => line(i * 90 - 40, HEIGHT, 80 + i * 62, 226, '#CFC2AB', 1)) +
      shape(
        [
          [70, 270],
          [500, 270],
          [590, 372],
          [-20, 372],
        ],
        '#F6F1E6',
      ) +
      shape(
        [
          [82, 276],
          [490, 276],
          [570, 366],
          [4, 366],
        ],
        'url(#water)',
      ) +
      repeat(7, (i) =>
        path(
          `M${60 + i * 62} ${296 + (i % 3) * 20} q12 -5 24 0 t24 0`,
          'none',
          'stroke="#FFFFFF" stroke-width="2" opacity=".5"',
        ),
      ) +
      lounger(110, 244) +
      lounger(210, 244) +
      lounger(410, 244) +
      rect(328, 176, 3.5, 78, trim) +
      path('M276 184 Q330 130 384 184Z', cushion) +
      tree(random, 28, 262, 50),
  );
}
