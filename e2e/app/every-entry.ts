import { expect, test } from '#e2e/product';
import { layoutFlawsOf } from './layout-flaws.ts';
import { MenuTour } from './menu-tour.ts';
import { flawsOf } from './page-flaws.ts';

/** `reaches`: an early entry, one in a group and the last, so that the test fails if the tour skips entries. */
const VISITORS = [
  { name: 'the administrator', who: 'ana', reaches: ['dashboard', 'leases', 'administrator'] },
  { name: 'the broker', who: 'bruno', reaches: ['dashboard', 'adverts', 'deals_rotations'] },
  {
    name: 'the "saas" agency',
    who: 'ana',
    agency: 'Porto Serviços Condominiais',
    reaches: ['dashboard', 'signatures', 'administrator'],
  },
];

/** Each tour also checks a second size: with a phone an upright tablet, with a large screen the most common laptop. */
const otherSize = (width: number): { width: number; height: number } =>
  width < 720 ? { width: 820, height: 1180 } : { width: 1366, height: 768 };

/** Defines the same tests for each file, whose name decides the screen size. */
export function walkEveryEntry(): void {
  test.use({ homeCards: true, contextOptions: { reducedMotion: 'reduce' }, actionTimeout: 30_000 });
  test.describe.configure({ timeout: 420_000 });

  for (const { name, reaches, ...visitor } of VISITORS) {
    for (const english of [false, true]) {
      test(`every entry of the menu opens for ${name}, in ${english ? 'English' : 'Portuguese'}`, async ({
        page,
        product,
      }) => {
        const tour = new MenuTour(page);
        await tour.enter(product, { ...visitor, english });
        const stops: string[] = [];
        const usual = page.viewportSize()!;
        const other = otherSize(usual.width);
        // The first rows and the forms are only checked in Portuguese, whose texts are longer. The user's rights are
        // the same in both languages.
        for await (const stop of tour.stops(!english)) {
          stops.push(stop);
          const flaws = await flawsOf(page);
          if (!english) {
            flaws.push(...(await layoutFlawsOf(page)));
            await page.setViewportSize(other);
            await tour.watch.stands();
            flaws.push(...(await layoutFlawsOf(page)).map((flaw) => `${flaw} (at ${other.width} px)`));
            await page.setViewportSize(usual);
          }
          expect.soft([...flaws, ...tour.watch.takeRefusals()], stop).toEqual([]);
        }
        expect(stops).toEqual(expect.arrayContaining(reaches));
        if (!english) expect(stops).toEqual(expect.arrayContaining(['contacts, first row', 'contacts, add']));
      });
    }
  }
}
