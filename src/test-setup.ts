// The tests' compiler sees only what they import; so it learns here of every area's names.
import type {} from '#app/names';
import type {} from '#calendar/names';
import type {} from '#chat/names';
import type {} from '#contacts/names';
import type {} from '#contracts/names';
import type {} from '#deals/names';
import type {} from '#documents/names';
import type {} from '#financial/names';
import type {} from '#integrations/names';
import type {} from '#invoices/names';
import type {} from '#leases/names';
import type {} from '#mail/names';
import type {} from '#networks/names';
import type {} from '#notifications/names';
import type {} from '#properties/names';
import type {} from '#reports/names';
import type {} from '#settings/names';
import type {} from '#site/names';
import type {} from '#timeline/names';
import type {} from '#users/names';
import type {} from '#widgets/showcase/names';

// What the test's browser lacks of a real one.
globalThis.matchMedia ??= ((query: string) => ({
  matches: false,
  media: query,
  addEventListener: () => undefined,
  removeEventListener: () => undefined,
})) as never;
globalThis.ResizeObserver ??= class {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
};
Element.prototype.scrollIntoView ??= () => undefined;

// Code that a screen fetches later must have arrived before its test's browser is taken away.
afterAll(async () => {
  await vi.dynamicImportSettled();
  // The next file may run in the same browser.
  localStorage.clear();
});
