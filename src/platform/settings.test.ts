/*
 * Checks how `withWholeAddresses` completes service addresses for a page below a path.
 */
import { settings, withWholeAddresses } from './settings';

it.each([
  ['/v1', 'https://example.com/v1'],
  ['/v1/', 'https://example.com/v1'],
  ['v1', 'https://example.com/kavori/v1'],
  ['https://api.example.com/v1/', 'https://api.example.com/v1'],
  // Not an address. Other screens must still open.
  ['https://<host>/v1', 'https://<host>/v1'],
])('finds services at %s from a page below a path', (given, whole) => {
  const read = withWholeAddresses({ ...settings, apiUrl: given, liveUrl: given }, 'https://example.com/kavori/');
  expect(read.apiUrl).toBe(whole);
  // `liveUrl` keeps a trailing slash, unlike `apiUrl`, so the test removes it before comparing.
  expect(read.liveUrl.replace(/\/$/, '')).toBe(whole.replace('https', 'wss'));
});
