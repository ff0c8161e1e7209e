/*
 * Checks the crop calculations without a browser's canvas, using one landscape photo whose unequal
 * sides reveal swapped axes.
 */
import { keepInside, middleCrop, turn, turnedSize, zoom } from './crop';

describe('cropping', () => {
  const photo = { width: 4000, height: 3000 };

  it('keeps the same part after four quarter turns', () => {
    const corner = { x: 500, y: 400, side: 800 };
    let crop = corner;
    // Each turn gets the size as it stands after the turns so far, as the calculation expects.
    for (let turns = 0; turns < 4; turns++) crop = turn(crop, turnedSize(photo, turns));
    expect(crop).toEqual(corner);
    // After one turn clockwise, the left edge is at the top.
    expect(turn(corner, photo)).toEqual({ x: 2600, y: 500, side: 800 });
  });

  // The limits follow from the photo: 3000 is its short side, 4000 its long side, and 375 is 3000
  // / 8.
  it.each([
    ['stays within the picture', { x: -50, y: 9000, side: 1000 }, false, { x: 500, y: 2500, side: 1000 }],
    ['is no longer than the picture', { x: 0, y: 0, side: 9000 }, false, { x: 1500, y: 1500, side: 3000 }],
    [
      'may hold the whole picture where margins are fine',
      { x: 0, y: 0, side: 9000 },
      true,
      { x: 2000, y: 1500, side: 4000 },
    ],
    ['is not magnified without end', { x: 2000, y: 1500, side: 1 }, false, { x: 2000, y: 1500, side: 375 }],
  ])('%s', (_, crop, margins, kept) => expect(keepInside(crop, photo, margins)).toEqual(kept));

  it('zooms around the point under the pointer', () => {
    // The top right corner stays at (3500, 0) while the side halves from 3000 to 1500.
    const before = middleCrop(photo);
    const after = zoom(before, 2, 0.5, -0.5);
    expect([after.x + after.side / 2, after.y - after.side / 2]).toEqual([
      before.x + before.side / 2,
      before.y - before.side / 2,
    ]);
  });
});
