import { expect, type Locator, type Page } from '@playwright/test';
import { type Product, signIn } from '#e2e/product';
import { StandingPage } from './standing-page.ts';

export interface Visitor {
  who: string;
  /** The agency's name, if it isn't the user's first one. */
  agency?: string;
  english: boolean;
}

const OPEN_PAGE = 'page-stack > :not(.below)';
const ADD = 'add-button button, button.main:has(.icon:text-is("add"))';
const ROW = 'long-list .row, deal-item-card';

/** Opens each entry of the side menu that the user sees, and stops when its page has loaded. */
export class MenuTour {
  readonly watch: StandingPage;
  readonly #page: Page;
  readonly #dialogs: Locator;
  readonly #menuButton: Locator;

  constructor(page: Page) {
    this.watch = new StandingPage(page);
    this.#page = page;
    this.#dialogs = page.locator('.cdk-overlay-pane:has([role=dialog], [role=alertdialog])');
    this.#menuButton = page.locator(`${OPEN_PAGE} menu-button button:visible`).first();
  }

  async enter(product: Product, { who, agency, english }: Visitor): Promise<void> {
    const page = this.#page;
    await signIn(page, product, who);
    await expect(page.locator('#menu-dashboard')).toHaveAttribute('aria-current', 'page');
    await this.watch.stands();
    if (agency) {
      await this.#showMenu();
      await page.locator('#menu-account_real_estate').click();
      await page.getByRole('button', { name: agency }).click();
      await expect(page.locator('home-page')).toContainText(agency);
      await this.watch.stands();
    }
    if (english) {
      await this.#showMenu();
      await page.getByRole('button', { name: /Sua conta/ }).click();
      await page.getByRole('menuitemradio', { name: 'English (US)' }).click();
      await expect(page.locator('#menu-contacts')).toContainText('Contacts');
      await this.watch.stands();
    }
  }

  /**
   * Yields the name of each stop: every entry and, with `withRowAndAdd`, its first row and the form of its "add"
   * button.
   */
  async *stops(withRowAndAdd: boolean): AsyncGenerator<string> {
    for await (const entry of this.#entries()) {
      await this.#open(entry);
      yield entry;
      if (withRowAndAdd && !(await this.#dialogs.count())) {
        if (await this.#press(ROW)) {
          yield `${entry}, first row`;
          await this.#comeBack();
          if (!(await this.#isOpen(entry))) await this.#open(entry);
        }
        if (await this.#press(ADD)) {
          // If there is a choice of things to add, take the first one.
          await this.#press('popover-menu [role=menuitem]', 'body');
          yield `${entry}, add`;
        }
      }
      await this.#comeBack();
    }
  }

  async *#entries(): AsyncGenerator<string> {
    const named = (rows: string): Promise<string[]> =>
      this.#page.locator(`${rows}:enabled`).evaluateAll((all) => all.map(({ id }) => id.slice('menu-'.length)));
    for (const entry of await named('side-menu :is(header, nav > ul > li) > .row:not([aria-haspopup])')) {
      if ((await this.#row(entry).getAttribute('aria-expanded')) === null) yield entry;
      else {
        await this.#showMenu();
        await this.#row(entry).click();
        await expect(this.#row(entry)).toHaveAttribute('aria-expanded', 'true');
        yield* await named('side-menu .sub .row');
      }
    }
  }

  #row(entry: string): Locator {
    return this.#page.locator(`[id="menu-${entry}"]`);
  }

  async #isOpen(entry: string): Promise<boolean> {
    return (await this.#row(entry).getAttribute('aria-current')) === 'page';
  }

  async #showMenu(): Promise<void> {
    const hidden = this.#page.locator('side-menu:is(.collapsed, .drawer:not(.open))');
    if (await hidden.count()) await this.#menuButton.click();
    await expect(hidden).toHaveCount(0);
  }

  async #open(entry: string): Promise<void> {
    await this.#showMenu();
    await this.#row(entry).click();
    await this.#row(entry)
      .and(this.#page.locator('[aria-current=page]'))
      .or(this.#dialogs)
      .first()
      .waitFor({ state: 'attached' });
    await this.watch.stands();
  }

  /** False if there is no such element. */
  async #press(selector: string, within = OPEN_PAGE): Promise<boolean> {
    const target = this.#page.locator(within).locator(selector).filter({ visible: true }).first();
    if (!(await target.count())) return false;
    await target.click();
    await this.watch.stands();
    return true;
  }

  /** Goes back until a page with the menu button is open. No text was typed, so no question may appear. */
  async #comeBack(): Promise<void> {
    for (
      let open = await this.#dialogs.count();
      open || !(await this.#menuButton.count());
      open = await this.#dialogs.count()
    ) {
      await this.#page.goBack();
      await expect(this.#dialogs).toHaveCount(Math.max(0, open - 1));
      await this.watch.stands();
    }
  }
}
