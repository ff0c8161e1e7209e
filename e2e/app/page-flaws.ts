import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { readTexts } from '#tools/texts';

/** The keys that can't be taken for words. */
const KEYS = new Set(
  readTexts()
    .flatMap(Object.keys)
    .filter((key) => key.includes('_')),
);

/** What is wrong with what the page shows now. */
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
  // Handing the page all of axe again would take longer than the analysis.
  const known = await page.evaluate(() => 'axe' in window);
  const { violations } = await new AxeBuilder({ page, ...(known && { axeSource: ';' }) })
    .setLegacyMode()
    // What stands in a frame is somebody else's writing.
    .options({ iframes: false, resultTypes: ['violations'] })
    .analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) =>
      nodes.map(({ target, failureSummary }) => `${id}: ${target.join(' ')} ${failureSummary?.replace(/\s+/g, ' ')}`),
    );
}

/** Runs in the page: its words, and those that it keeps for screen readers and the pointer. */
function wordsShown(): string[] {
  const texts: string[] = [];
  const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (nodes.nextNode()) {
    // An icon is written as its name.
    if (!nodes.currentNode.parentElement!.closest('.icon, script, style')) texts.push(nodes.currentNode.textContent!);
  }
  for (const name of ['aria-label', 'title', 'placeholder', 'alt'])
    for (const element of document.querySelectorAll(`[${name}]`)) texts.push(element.getAttribute(name)!);
  return [...new Set(texts.flatMap((text) => text.split(/[\s:,()]+/)))];
}

/** Runs in the page: what the screen's edge cuts off, and pages that can be pushed sideways as a whole. */
function tooWide(): string[] {
  const found: string[] = [];
  const width = document.documentElement.clientWidth;
  const visit = (element: Element): void => {
    const style = getComputedStyle(element);
    if (style.display === 'none' || style.visibility === 'hidden') return;
    const box = element.getBoundingClientRect();
    const name = `<${element.localName} class="${element.getAttribute('class') ?? ''}"> in <${element.parentElement!.localName}>`;
    // What is only there to be measured lies far out to the left.
    if (box.right < 0) return;
    if (box.width > 1 && (box.left < -1 || box.right > width + 1)) return void found.push(name);
    const scrolls = /auto|scroll/.test(style.overflowX) && element.scrollWidth > element.clientWidth + 1;
    // The board, and strips such as a row of tabs, are made to be pushed.
    if (scrolls && !element.matches('board-columns > *') && box.height > innerHeight / 2) found.push(`${name} scrolls`);
    const cutsByItself = style.overflowX !== 'visible' && box.height < innerHeight / 2;
    if (!scrolls && !cutsByItself) for (const child of element.children) visit(child);
  };
  document.querySelectorAll('page-stack > :not(.below), .cdk-overlay-pane').forEach(visit);
  return found;
}
