/*
 * Runs the registration on a fake clock with a stubbed worker container, and counts the messages
 * that two workers get through registration, controller changes and a restored connection.
 */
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
  // The controller is still the worker asked after registration, so this event must not send it a
  // second message.
  workers.dispatchEvent(new Event('controllerchange'));
  workers.controller = newer;
  workers.dispatchEvent(new Event('controllerchange'));
  const calls = (): number[] => [old, newer].map(({ postMessage }) => postMessage.mock.calls.length);
  expect(newer.postMessage).toHaveBeenCalledWith({ keep: 'everything' });
  expect(calls()).toEqual([1, 1]);
  // Files may be missing after a lost connection.
  window.dispatchEvent(new Event('online'));
  // Only the current controller is asked again.
  expect(calls()).toEqual([1, 2]);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
