import { expect, signIn, test } from '#e2e/product';
import { layoutFlawsOf } from './layout-flaws.ts';
import { MenuTour } from './menu-tour.ts';
import { flawsOf } from './page-flaws.ts';
import { StandingPage } from './standing-page.ts';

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

/** What the tour doesn't open: a page's address, and the buttons that lead to a menu, panel or picker. */
const PICKERS: [address: string, ...buttons: (string | RegExp)[]][] = [
  ['contacts', 'Filtrar'],
  ['contacts', /^Novo: /, 'Pessoa', 'País +55'],
  ['contacts', /^Novo: /, 'Pessoa', 'Contas bancárias: Adicionar'],
  ['calendar', /^Novo: /, 'Tarefa', /^(Abrir o calendário|Data inicial)/, /^\p{L}+ \d{4}$/u],
  ['calendar', /^Novo: /, 'Tarefa', /^(Abrir o relógio|Hora)/],
  ['deals', /^Filtros/],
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

  test('menus, panels and pickers have no flaws', async ({ page, product }) => {
    const watch = new StandingPage(page);
    await signIn(page, product);
    for (const [address, ...buttons] of PICKERS) {
      await watch.stands();
      // Close everything that is open.
      await page.goto('about:blank');
      await page.goto(`${product.address}/#/${address}`);
      for (const name of buttons) {
        await watch.stands();
        const named = { name, exact: true };
        await page.getByRole('button', named).or(page.getByRole('menuitem', named)).first().click();
      }
      await watch.stands();
      expect.soft(await flawsOf(page), [address, ...buttons].join(', ')).toEqual([]);
    }
  });
}
