import { registerServiceWorker } from './register-service-worker';

it('asks each service worker once to cache the app, including the one of a new release', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('isSecureContext', true);
  const [old, newer] = [{ postMessage: vi.fn() }, { postMessage: vi.fn() }];
  const workers = Object.assign(new EventTarget(), {
    controller: old,
    ready: Promise.resolve({ active: old }),
    register: () => Promise.resolve(),
  });
  vi.stubGlobal('navigator', { serviceWorker: workers });
  registerServiceWorker(true);
  await vi.advanceTimersByTimeAsync(3000);
  workers.dispatchEvent(new Event('controllerchange'));
  workers.controller = newer;
  workers.dispatchEvent(new Event('controllerchange'));
  expect([old, newer].map(({ postMessage }) => postMessage.mock.calls)).toEqual([
    [[{ keep: 'everything' }]],
    [[{ keep: 'everything' }]],
  ]);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
