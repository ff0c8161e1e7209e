/*
 * Walks an image through two failures offline to the placeholder and back, and checks which
 * addresses have a small copy.
 */
import { NO_PICTURE, showAnother, tileOf } from './picture-size';

const photo = 'https://files.example/7=s480';

it.each([
  ['a photo', undefined, photo],
  ['no photo, because the element now shows a record without one', NO_PICTURE, NO_PICTURE],
])('shows %s after a failure offline', (_, shown, expected) => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const picture = document.createElement('img');
  // The retry skips a picture outside the document, so it must be attached before `online` fires.
  document.body.append(picture);
  picture.src = photo;
  showAnother(picture);
  expect(picture.src).toBe('https://files.example/7');
  showAnother(picture);
  expect(picture.src).toContain(NO_PICTURE);
  // A plain placeholder lacks the `#` part that names the failed picture, so the waiting listeners
  // leave it alone.
  if (shown) picture.src = shown;
  // Both failures left a listener with the same placeholder. The first sets the small copy again;
  // the second then finds no placeholder and does nothing.
  dispatchEvent(new Event('online'));
  expect(picture.getAttribute('src')).toBe(expected);
  picture.remove();
});

it.each([
  ['/files/1.jpg', '/files/1.jpg=s480'],
  ['https://files.example/files/1.jpg', 'https://files.example/files/1.jpg=s480'],
  ['https://photos.example/1.jpg', 'https://photos.example/1.jpg'],
])('has a small copy of %s at %s', (address, small) => expect(tileOf(address)).toBe(small));
