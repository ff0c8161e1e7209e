/*
 * Draws a home's floor plan as an SVG string on a canvas of 600 by 400 units. `plan` first
 * computes the rooms as rectangles, then joins the markup from the small drawing helpers. SVG
 * paints later elements over earlier ones, so the order of the joined strings matters: grid, white
 * floor, walls, then the openings that cover parts of the walls, then furniture and names.
 */
import { HEIGHT, line, path, picture, rect, repeat, WIDTH } from './shapes.ts';

const INK = '#23425A';
const QUIET = '#9FB2C0';
const GLASS = '#CFE0EA';
const LEFT = 60;
const RIGHT = 540;
const TOP = 56;
const BOTTOM = 344;

interface Room {
  name: string;
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * The fill is 'none', so overlapping pieces such as pillows on a bed stay visible.
 */
const outline = (x: number, y: number, width: number, height: number, radius = 2): string =>
  rect(x, y, width, height, 'none', radius, `stroke="${QUIET}" stroke-width="1.5"`);

/**
 * The two pillows fill the width evenly: 4 + 17 + 4 + 17 + 4 = 46.
 */
const bed = (x: number, y: number): string =>
  outline(x, y, 46, 54, 3) +
  outline(x + 4, y + 4, 17, 11) +
  outline(x + 25, y + 4, 17, 11) +
  line(x, y + 22, x + 46, y + 22, QUIET, 1.2);

const sofa = (x: number, y: number): string =>
  outline(x, y, 70, 24, 4) + line(x, y + 7, x + 70, y + 7, QUIET, 1.2) + outline(x + 16, y + 34, 38, 18, 3);

const walls = ({ x, y, width, height }: Room): string =>
  rect(x, y, width, height, 'none', 0, `stroke="${INK}" stroke-width="4"`);

/**
 * Rooms lower than 70 get the name in the middle, others 38 above the bottom edge, away from the
 * furniture at the top.
 */
const named = ({ name, x, y, width, height }: Room): string =>
  `<text x="${Math.round(x + width / 2)}" y="${Math.round(height < 70 ? y + height / 2 + 4 : y + height - 38)}" font-family="Inter, Arial, sans-serif" font-size="${width < 100 ? 10 : 12}" font-weight="600" fill="${INK}" text-anchor="middle">${name}</text>`;

/** An open door: a gap in the wall, with an arc above it. */
const door = (x: number, y: number, width: number): string =>
  rect(x, y - 4, width, 8, '#FFFFFF') +
  path(
    `M${x} ${y} v-${width} a${width} ${width} 0 0 1 ${width} ${width}`,
    'none',
    `stroke="${QUIET}" stroke-width="1.4"`,
  );

/** The floor plan of a home with so many bedrooms; 0 gives a studio with a kitchen and a bathroom. */
export function plan(bedrooms: number): string {
  // Without bedrooms there is no upper row, so the living area starts at the top edge.
  const middle = bedrooms ? 190 : TOP;
  // The hall connects the living room with all other rooms.
  const inner = bedrooms ? middle + 32 : middle;
  // With bedrooms this is 344 - 222 = 122, and in a studio 344 - 56 = 288.
  const low = BOTTOM - inner;
  // The maximum avoids a division by zero in a studio. Three bedrooms are 480 / 3 = 160 wide each.
  const width = (RIGHT - LEFT) / Math.max(bedrooms, 1);
  const sleeping = Array.from({ length: bedrooms }, (_, i): Room => {
    return {
      name: i === 0 && bedrooms > 1 ? 'Suíte' : 'Quarto',
      x: LEFT + i * width,
      y: TOP,
      width,
      height: middle - TOP,
    };
  });
  // The widths 230, 140 and 110 add up to the 480 between LEFT and RIGHT. Kitchen and service
  // share one column at 62% and 38% of its height.
  const kitchen: Room = { name: 'Cozinha', x: LEFT + 230, y: inner, width: 140, height: low * 0.62 };
  const service: Room = { name: 'Serviço', x: LEFT + 230, y: inner + low * 0.62, width: 140, height: low * 0.38 };
  const bathroom: Room = { name: 'Banho', x: LEFT + 370, y: inner, width: 110, height: low };
  const living: Room = {
    name: bedrooms ? 'Sala' : 'Sala e quarto',
    x: LEFT,
    y: middle,
    width: 230,
    height: BOTTOM - middle,
  };
  // The living room is named but gets no walls of its own, which leaves it open to the hall.
  return picture(
    '',
    rect(0, 0, WIDTH, HEIGHT, '#F7F9FA') +
      repeat(15, (i) => line(i * 40 + 20, 0, i * 40 + 20, HEIGHT, '#E6ECF0', 0.8)) +
      repeat(10, (i) => line(0, i * 40 + 20, WIDTH, i * 40 + 20, '#E6ECF0', 0.8)) +
      rect(LEFT, TOP, RIGHT - LEFT, BOTTOM - TOP, '#FFFFFF') +
      [...sleeping, kitchen, service, bathroom].map(walls).join('') +
      rect(LEFT, TOP, RIGHT - LEFT, BOTTOM - TOP, 'none', 0, `stroke="${INK}" stroke-width="8"`) +
      sleeping
        .map(
          (room) =>
            door(room.x + room.width - 42, middle, 28) + rect(room.x + room.width / 2 - 26, TOP - 3, 52, 6, GLASS),
        )
        .join('') +
      sleeping.map((room) => bed(room.x + 16, TOP + 14)).join('') +
      (bedrooms
        ? rect(bathroom.x + 40, inner - 3, 26, 6, '#FFFFFF')
        : rect(bathroom.x - 3, inner + 20, 6, 26, '#FFFFFF') + bed(LEFT + 20, TOP + 20)) +
      rect(kitchen.x - 3, inner + 24, 6, 34, '#FFFFFF') +
      rect(LEFT - 3, BOTTOM - 96, 6, 60, GLASS) +
      door(LEFT + 160, BOTTOM, 34) +
      sofa(LEFT + 24, BOTTOM - 118) +
      outline(kitchen.x + 22, inner + 8, 108, 16) +
      outline(bathroom.x + 72, inner + 18, 24, 32, 11) +
      [...sleeping, living, kitchen, service, bathroom].map(named).join(''),
  );
}
