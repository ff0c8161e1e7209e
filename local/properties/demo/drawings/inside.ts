/*
 * Draws the interior scenes of a listing as SVG pictures. Each scene picks a set of tones, takes
 * or builds a background, adds furniture as shape strings and hands definitions and content to
 * picture. Content is listed from back to front, because SVG paints later shapes over earlier
 * ones. Everything draws on the same random function in the order written, so moving, adding or
 * removing a call that uses it can change the rest of the scene for the same sequence.
 */
import { art, bigWindow, GREENS, pendant, plant, room, shadow, SKY, TONES, view } from './furnishing.ts';
import { skyline } from './outside.ts';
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

export function livingRoom(random: Random): string {
  const tones = one(random, TONES);
  const [definitions, ground] = room(tones);
  const right = random() < 0.5;
  // Window and sofa swap sides together so that they never collide. With the window at 366 its
  // curtain rod starts at 332 and the sofa's arm ends at 320; with the window at 56 the rod ends
  // at 266 and the arm starts at 280.
  const window = right ? 366 : 56;
  const sofa = right ? 66 : 290;
  // Both sofa positions are even, so the cushion at sofa + 31 has an odd x and tilts 6 degrees,
  // while the one at sofa + 180 tilts 5 the other way. The turning point is the cushion's own
  // centre, so it leans without sliding.
  const cushion = (x: number, color: string): string =>
    rect(x, 246, 34, 30, color, 6, `transform="rotate(${x % 2 ? 6 : -5} ${x + 17} 261)"`);
  // The second picture on the wall appears in about six cases out of ten and uses random numbers
  // only then, so the plant that follows may differ too. The plant's x, 336 or 262, falls in the
  // gap between sofa and window.
  return picture(
    definitions + SKY,
    ground +
      bigWindow(random, window, 176, '#FBF8F2') +
      art(random, sofa + 52, 96, 68, 84, tones) +
      (random() < 0.6 ? art(random, sofa + 134, 112, 46, 56, tones) : '') +
      ellipse(sofa + 120, 358, 190, 24, tones.accent, 'opacity=".28"') +
      ellipse(sofa + 120, 358, 176, 20, '#FFFFFF', 'opacity=".35"') +
      shadow(sofa + 122, 326, 140) +
      rect(sofa, 232, 244, 62, tones.cloth, 12) +
      rect(sofa + 18, 274, 208, 34, tones.cloth, 8) +
      rect(sofa + 18, 274, 208, 34, '#FFFFFF', 8, 'opacity=".16"') +
      line(sofa + 122, 276, sofa + 122, 306, tones.dark, 1.2, 'opacity=".3"') +
      rect(sofa - 10, 254, 32, 60, tones.cloth, 10) +
      rect(sofa + 222, 254, 32, 60, tones.cloth, 10) +
      rect(sofa, 313, 6, 12, tones.dark) +
      rect(sofa + 238, 313, 6, 12, tones.dark) +
      cushion(sofa + 31, tones.accent) +
      cushion(sofa + 180, '#F5EFE4') +
      shadow(sofa + 122, 372, 62) +
      ellipse(sofa + 122, 344, 58, 10, tones.wood) +
      ellipse(sofa + 122, 341, 58, 10, '#FFFFFF', 'opacity=".18"') +
      rect(sofa + 84, 346, 4, 26, tones.dark) +
      rect(sofa + 156, 346, 4, 26, tones.dark) +
      rect(sofa + 98, 333, 28, 5, tones.accent, 1) +
      rect(sofa + 101, 328, 24, 5, '#F5EFE4', 1) +
      plant(random, right ? 336 : 262, 322, 66),
  );
}

export function bedroom(random: Random): string {
  const tones = one(random, TONES);
  const [definitions, ground] = room(tones);
  const left = random() < 0.5;
  // Everything around the bed is placed from this x, with bed + 128 as the shared middle. The
  // headboard runs from bed - 20 to bed + 276, and the tables leave a gap of 8 on either side of
  // it.
  const bed = left ? 210 : 96;
  const table = (x: number): string =>
    shadow(x + 24, 326, 30) +
    rect(x, 276, 48, 46, tones.wood, 3) +
    line(x + 4, 298, x + 44, 298, tones.dark, 1, 'opacity=".4"') +
    circle(x + 24, 288, 2, tones.dark) +
    rect(x + 22, 250, 4, 26, tones.dark) +
    path(`M${x + 10} 252 L${x + 16} 230 H${x + 32} L${x + 38} 252Z`, '#FBEBC6');
  // The window comes before the furniture because a bedside table can stand in front of its
  // curtain. The pale band on the blanket repeats the blanket's upper curve and closes 12 lower,
  // so a change to one curve must be made in both.
  return picture(
    definitions + SKY,
    ground +
      bigWindow(random, left ? 44 : 434, 112, '#F7F3EC') +
      rect(bed - 20, 176, 296, 104, tones.accent, 6, 'opacity=".9"') +
      repeat(5, (i) => line(bed + 30 + i * 49, 178, bed + 30 + i * 49, 278, '#000000', 1.4, 'opacity=".1"')) +
      art(random, bed + 92, 74, 72, 66, tones) +
      table(bed - 76) +
      table(bed + 284) +
      shadow(bed + 128, 378, 170) +
      rect(bed - 6, 276, 268, 92, '#FBF9F5', 10) +
      rect(bed + 14, 254, 108, 40, '#FFFFFF', 12) +
      rect(bed + 134, 254, 108, 40, '#FFFFFF', 12) +
      rect(bed + 14, 278, 108, 16, '#000000', 8, 'opacity=".05"') +
      rect(bed + 134, 278, 108, 16, '#000000', 8, 'opacity=".05"') +
      path(`M${bed - 8} 312 Q${bed + 128} 296 ${bed + 264} 312 V368 Q${bed + 128} 380 ${bed - 8} 368Z`, tones.cloth) +
      path(
        `M${bed - 8} 312 Q${bed + 128} 296 ${bed + 264} 312 V324 Q${bed + 128} 308 ${bed - 8} 324Z`,
        '#FFFFFF',
        'opacity=".35"',
      ),
  );
}

export function kitchen(random: Random): string {
  const tones = one(random, TONES);
  const [definitions, ground] = room(tones, true);
  const doors = one(random, [tones.wood, '#FBFAF7', tones.dark, tones.cloth]);
  const counter = one(random, ['#EFEDE8', '#4B5157', '#D9CEC0']);
  const tile = one(random, ['#FFFFFF', '#DDE7E6', '#F1E3D5']);
  // Each front is 2 narrower than its slot, which leaves a thin joint between neighbours. Wall
  // cupboards have the handle 8 above their lower edge; with down set, it sits 5 below the upper
  // edge, as on the units under the counter.
  const door = (x: number, y: number, width: number, height: number, down = false): string =>
    rect(x + 1, y, width - 2, height, doors, 1.5) +
    rect(x + width / 2 - 9, down ? y + 5 : y + height - 8, 18, 2.4, '#8C877F', 1);
  // The eight lower slots are 65 wide from x 16. Slot 5 stays empty, and the oven fills it: 16 + 5
  // * 65 = 341, plus the joint of 1, gives its x of 342. The tiles run on behind the fridge and
  // the window, so both must be painted after them. The island takes the wood tone when the doors
  // are '#FBFAF7' and that pale colour otherwise, so it contrasts with them; the text must match
  // the entry in doors exactly.
  return picture(
    definitions + SKY,
    ground +
      repeat(5, (row) =>
        repeat(20, (i) => rect(20 + i * 28 + (row % 2) * 8, 150 + row * 15, 26, 13, tile, 1, 'opacity=".85"')),
      ) +
      repeat(4, (i) => door(20 + i * 60, 52, 60, 92)) +
      view(random, 286, 66, 128, 88, 'view') +
      line(350, 66, 350, 154, '#FFFFFF', 4) +
      repeat(2, (i) => door(440 + i * 50, 52, 50, 92)) +
      rect(540, 60, 60, 262, '#C9CED1', 4) +
      line(540, 168, 600, 168, '#8D9499', 2) +
      rect(547, 120, 3, 40, '#7C8489', 1) +
      rect(547, 178, 3, 50, '#7C8489', 1) +
      rect(14, 224, 526, 9, counter) +
      repeat(8, (i) => (i === 5 ? '' : door(16 + i * 65, 233, 65, 86, true))) +
      rect(342, 233, 63, 86, '#5B6064', 2) +
      rect(350, 250, 47, 42, '#2E3337', 3) +
      rect(350, 239, 47, 3, '#C9CED1', 1) +
      repeat(3, (i) => ellipse(352 + i * 21, 223, 8, 2, '#2E3337')) +
      path(
        'M216 224 v-26 q0 -10 10 -10 q9 0 9 9',
        'none',
        'stroke="#8D9499" stroke-width="3.4" stroke-linecap="round"',
      ) +
      rect(190, 222, 62, 4, '#B7BDC0', 1) +
      circle(74, 214, 9, tones.accent) +
      circle(90, 216, 8, '#D9A860') +
      path('M58 214 H106 Q102 226 82 226 Q62 226 58 214Z', '#FBF9F5') +
      rect(458, 198, 14, 26, tones.cloth, 3) +
      rect(478, 204, 12, 20, '#FBF9F5', 3) +
      shadow(250, 394, 190) +
      rect(90, 326, 330, 10, counter, 2) +
      rect(104, 336, 302, 60, doors === '#FBFAF7' ? tones.wood : '#FBFAF7') +
      repeat(
        3,
        (i) =>
          ellipse(150 + i * 106, 352, 25, 6, tones.wood) +
          rect(132 + i * 106, 354, 3.5, 46, tones.dark) +
          rect(164 + i * 106, 354, 3.5, 46, tones.dark),
      ) +
      pendant(180, 66 + between(random, 0, 16), tones.accent) +
      pendant(330, 66 + between(random, 0, 16), tones.accent),
  );
}

export function bathroom(random: Random): string {
  const tones = one(random, TONES);
  // The spread makes a new object with a grey floor, so the shared entry in TONES keeps its own
  // floor for other pictures.
  const [definitions, ground] = room({ ...tones, floor: ['#D5D8D6', '#BFC5C4'] }, true);
  const tile = one(random, ['#E3ECEC', '#EADFD3', '#DCE4DA']);
  // SKY is left out as there is no window here. The seven tile rows end at y 280, just above the
  // floor line at 282. Tiles where column plus row divides by three are more opaque, which gives
  // diagonal stripes. The shower glass follows the tiles in order to tint them, and its five water
  // lines are centred on the shower head at x 556.
  return picture(
    definitions,
    ground +
      repeat(7, (row) =>
        repeat(11, (i) =>
          rect(2 + i * 55, 2 + row * 40, 53, 38, tile, 1, `opacity="${(i + row) % 3 ? '.75' : '.95'}"`),
        ),
      ) +
      rect(376, 0, 224, 360, '#CFE2E6', 0, 'opacity=".45"') +
      line(376, 0, 376, 360, '#8D9499', 3) +
      line(486, 0, 486, 352, '#FFFFFF', 2, 'opacity=".8"') +
      path('M520 40 H556 V54', 'none', 'stroke="#8D9499" stroke-width="5"') +
      ellipse(556, 58, 22, 5, '#A6AEB2') +
      repeat(5, (i) => line(541 + i * 7.5, 68, 541 + i * 7.5, 96 + (i % 2) * 14, '#FFFFFF', 1.4, 'opacity=".8"')) +
      circle(170, 118, 72, '#8B8378') +
      circle(170, 118, 68, '#DDEAEE') +
      shape(
        [
          [122, 154],
          [176, 54],
          [204, 60],
          [148, 172],
        ],
        '#FFFFFF',
        'opacity=".4"',
      ) +
      rect(58, 94, 8, 44, '#FBEBC6', 4) +
      rect(274, 94, 8, 44, '#FBEBC6', 4) +
      shadow(170, 344, 140) +
      rect(40, 232, 262, 10, '#F7F5F1', 2) +
      rect(48, 242, 246, 66, tones.wood, 3) +
      line(171, 244, 171, 306, tones.dark, 1.2, 'opacity=".5"') +
      path('M124 212 H216 Q210 232 170 232 Q130 232 124 212Z', '#FFFFFF') +
      path('M170 210 v-18 q0 -8 12 -8 h8', 'none', 'stroke="#8D9499" stroke-width="4" stroke-linecap="round"') +
      rect(64, 212, 12, 20, tones.accent, 3) +
      rect(80, 218, 10, 14, '#FBF9F5', 2) +
      plant(random, 268, 234, 34) +
      rect(318, 170, 42, 66, tones.cloth, 3) +
      line(312, 170, 366, 170, '#8D9499', 3),
  );
}

export function balcony(random: Random): string {
  const tones = one(random, TONES);
  const evening = random() < 0.4;
  // The group is scaled around its own origin before it is moved, so a turn of -1 mirrors the
  // chair in place and keeps it at x. That is how the chairs at 190 and 404 face each other across
  // the table.
  const chair = (x: number, turn: 1 | -1): string =>
    `<g transform="translate(${x} 0) scale(${turn} 1)">${shadow(6, 370, 44)}${path('M-34 282 Q-40 254 -24 250 Q-8 254 -10 318 H38 V332 H-22Z', tones.wood)}${rect(-18, 306, 56, 14, tones.cloth, 6)}${rect(-20, 330, 4, 40, tones.dark)}${rect(32, 330, 4, 40, tones.dark)}</g>`;
  // The scene defines sky and floor itself and does without room, which would paint a wall. The
  // second skyline is shifted down to a ground of 262 + 26 = 288, against 270 for the first, and
  // is darker and denser, so it reads as nearer. The floor hides the lower part of the hedge, and
  // the railing goes over both. Side wall and ceiling come after the railing to cover its ends.
  return picture(
    (evening ? fade('sky', '#7C8FB5', '#E9B79A', '#F6DDBF') : fade('sky', '#7FB2D6', '#E9F2F5')) +
      fade('floor', ...tones.floor),
    rect(0, 0, WIDTH, HEIGHT, 'url(#sky)') +
      (evening ? circle(430, 150, 26, '#FFF0D2', 'opacity=".9"') : '') +
      skyline(random, 270, evening ? '#6C7799' : '#7E9BAD', 0.45) +
      `<g transform="translate(-30 26)">${skyline(random, 262, evening ? '#4E5A7C' : '#5F8096', 0.6)}</g>` +
      repeat(12, (i) => circle(i * 56, 296, between(random, 18, 30), GREENS[i % 3]!)) +
      rect(0, 304, WIDTH, 96, 'url(#floor)') +
      repeat(9, (i) =>
        line(0, 308 + i * i * 1.2 + i * 3, WIDTH, 308 + i * i * 1.2 + i * 3, tones.dark, 0.9, 'opacity=".2"'),
      ) +
      rect(0, 222, WIDTH, 84, '#DCEAF0', 0, 'opacity=".3"') +
      repeat(6, (i) => line(i * 120, 222, i * 120, 306, '#F4F6F6', 3)) +
      rect(0, 217, WIDTH, 6, '#6B6660') +
      rect(0, 0, 44, HEIGHT, tones.wall[1]) +
      rect(0, 0, WIDTH, 26, tones.wall[0]) +
      chair(190, 1) +
      chair(404, -1) +
      shadow(298, 372, 34) +
      ellipse(298, 318, 36, 7, tones.wood) +
      rect(296, 320, 4, 50, tones.dark) +
      rect(286, 303, 8, 13, '#FBF9F5', 2) +
      rect(302, 303, 8, 13, '#FBF9F5', 2) +
      plant(random, 532, 374, 92) +
      plant(random, 86, 366, 60),
  );
}

export function office(random: Random): string {
  const tones = one(random, TONES);
  const [definitions, ground] = room({ ...tones, floor: ['#BFC3C4', '#A5ABAD'] });
  // The screen, its stand and the chair share a middle near x + 77. The chair is added last, so it
  // stands in front of the desk.
  const desk = (x: number): string =>
    shadow(x + 74, 350, 90) +
    rect(x, 272, 150, 8, tones.wood, 2) +
    rect(x + 6, 280, 5, 68, tones.dark) +
    rect(x + 139, 280, 5, 68, tones.dark) +
    rect(x + 46, 222, 62, 38, '#2E3840', 3) +
    rect(x + 49, 225, 56, 32, '#8FB3C7') +
    rect(x + 74, 260, 6, 12, '#2E3840') +
    rect(x + 52, 304, 52, 12, tones.cloth, 6) +
    rect(x + 58, 284, 40, 24, tones.cloth, 7) +
    rect(x + 76, 316, 4, 24, tones.dark) +
    rect(x + 56, 340, 44, 4, tones.dark, 2);
  // The slats of the blind are painted over the window bars and cover y 48 to 94. Desks repeat
  // every 178, and each lamp hangs 74 from the left end of its desk: 48 + 74 = 122. Moving a desk
  // means moving its lamp as well.
  return picture(
    definitions + SKY,
    ground +
      view(random, 50, 48, 500, 142, 'view') +
      repeat(4, (i) => line(150 + i * 100, 48, 150 + i * 100, 190, '#FFFFFF', 5)) +
      repeat(7, (i) => rect(50, 48 + i * 7, 500, 4, '#FBF9F5', 0, 'opacity=".75"')) +
      desk(48) +
      desk(226) +
      desk(404) +
      pendant(122, 10, tones.accent) +
      pendant(300, 10, tones.accent) +
      pendant(478, 10, tones.accent) +
      plant(random, 578, 346, 70),
  );
}
