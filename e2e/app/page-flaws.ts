import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { readTexts } from '#tools/texts';

/** Translation keys that aren't also normal words. */
const KEYS = new Set(
  readTexts()
    .flatMap(Object.keys)
    .filter((key) => key.includes('_')),
);

/** Finds keys without a text, content that is too wide, error messages, and accessibility faults. */
export async function flawsOf(page: Page): Promise<string[]> {
  const words = await page.evaluate(wordsShown);
  return [
    ...words
      .filter((word) => KEYS.has(word) || /^(undefined|NaN|\[object|\{\{)/.test(word))
      .map((word) => `bare: ${word}`),
    ...(await page.evaluate(tooWide)).map((element) => `too wide: ${element}`),
    ...(
      await page
        .locator('app-notices .error, [role=alert]:has(item-empty-message), item-empty-message[role=alert]')
        .allInnerTexts()
    )
      .filter((text) => text.trim())
      .map((text) => `failure: ${text}`),
    ...(await barriers(page)),
  ];
}

async function barriers(page: Page): Promise<string[]> {
  // Load axe into the page only once, because that takes longer than the analysis.
  const known = await page.evaluate(() => 'axe' in window);
  const { violations } = await new AxeBuilder({ page, ...(known && { axeSource: ';' }) })
    .setLegacyMode()
    // Frames contain texts of other authors.
    .options({ iframes: false, resultTypes: ['violations'] })
    .analyze();
  return (
    violations
      // Minor ones are matters of taste: the calendar's columns are named by labels instead of texts.
      .filter(({ impact }) => impact !== 'minor')
      .flatMap(({ id, nodes }) =>
        nodes.map(({ target, failureSummary }) => `${id}: ${target.join(' ')} ${failureSummary?.replace(/\s+/g, ' ')}`),
      )
  );
}

/** Runs in the page. All words of the page, including those for screen readers and in tooltips. */
function wordsShown(): string[] {
  const texts: string[] = [];
  const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (nodes.nextNode()) {
    // The text of an icon is its name.
    if (!nodes.currentNode.parentElement!.closest('.icon, script, style')) texts.push(nodes.currentNode.textContent!);
  }
  for (const name of ['aria-label', 'title', 'placeholder', 'alt'])
    for (const element of document.querySelectorAll(`[${name}]`)) texts.push(element.getAttribute(name)!);
  return [...new Set(texts.flatMap((text) => text.split(/[\s:,()]+/)))];
}

/** Runs in the page. Finds elements that are cut off at the screen's edge, and pages that scroll sideways. */
function tooWide(): string[] {
  const found: string[] = [];
  const width = document.documentElement.clientWidth;
  const visit = (element: Element): void => {
    const style = getComputedStyle(element);
    if (style.display === 'none' || style.visibility === 'hidden') return;
    const box = element.getBoundingClientRect();
    const name = `<${element.localName} class="${element.getAttribute('class') ?? ''}"> in <${element.parentElement!.localName}>`;
    // Elements that are only measured are placed to the left of the page.
    if (box.right < 0) return;
    if (box.width > 1 && (box.left < -1 || box.right > width + 1)) return void found.push(name);
    const scrolls = /auto|scroll/.test(style.overflowX) && element.scrollWidth > element.clientWidth + 1;
    // The board, and low elements such as a row of tabs, may scroll sideways.
    if (scrolls && !element.matches('board-columns > *') && box.height > innerHeight / 2) found.push(`${name} scrolls`);
    const cutsByItself = style.overflowX !== 'visible' && box.height < innerHeight / 2;
    if (!scrolls && !cutsByItself) for (const child of element.children) visit(child);
  };
  document.querySelectorAll('page-stack > :not(.below), .cdk-overlay-pane').forEach(visit);
  return found;
}
