/*
 * Checks which platform names follow from the user agent, touch points and display mode outside a
 * native shell.
 */
import { platformNames } from './platform.service';

const ANDROID = 'Mozilla/5.0 (Linux; Android 15; Pixel 9)';
const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)';

// The two Macintosh rows differ only in touch points: 5 gives `ios`, 0 gives `core`.
test.each([
  ['a page on a phone', ANDROID, 5, false, ['mobile', 'mobileweb', 'android']],
  ['a phone, from its home screen', ANDROID, 5, true, ['mobile', 'homescreen', 'android']],
  ['a tablet that calls itself a Macintosh, from its home screen', MAC, 5, true, ['mobile', 'homescreen', 'ios']],
  ['a window of its own on a desktop', MAC, 0, true, ['core']],
])('%s', (_, userAgent, touchPoints, standsAlone, names) => {
  expect(platformNames({ nativeShell: false, standsAlone, userAgent, touchPoints })).toEqual(names);
});
