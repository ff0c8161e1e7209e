/*
 * Checks how addresses are sorted into requests with the user's headers, requests without them and
 * requests to other servers.
 */
import { settings } from '#platform/settings';
import { addresseeOf } from './public-paths';

// Patterns apply to the start of the path, in any case of letters. `v1/signup` in a query
// therefore doesn't make a request public.
it.each([
  ['/contacts', 'signed-in'],
  ['/login', 'signed-in'],
  ['/contacts?search_text=v1/signup', 'signed-in'],
  ['/reports/a-1/edit/b', 'signed-in'],
  ['/signup', 'public'],
  ['/Property-Shared/12', 'public'],
  ['/user/emailvalid?email=a', 'public'],
  ['/contacts/profile-image/3', 'public'],
  ['/reports/a.b+c-d/view/e_f', 'public'],
])('sends %s as %s', (path, addressee) => {
  expect(addresseeOf(settings.apiUrl + path)).toBe(addressee);
});

it('recognizes a service whose address has no path', () => {
  const { apiUrl } = settings;
  // The settings are shared, so the address is put back even if the test fails.
  onTestFinished(() => void Object.assign(settings, { apiUrl }));
  Object.assign(settings, { apiUrl: 'https://api.example.com' });
  const addressees = ['/contacts', '/signup', '//elsewhere.example/contacts'].map((path) =>
    addresseeOf(new URL(path, settings.apiUrl).href),
  );
  expect(addressees).toEqual(['signed-in', 'public', 'outside']);
});

it('sends the user’s token only to our own service', () => {
  expect(addresseeOf('https://elsewhere.example/v1/contacts')).toBe('outside');
  // The origin is the same here, but `/v10/` doesn't start with `/v1/`.
  expect(addresseeOf(settings.apiUrl.replace('/v1', '/v10/contacts'))).toBe('outside');
});
