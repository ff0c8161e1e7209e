import type { Page } from '@playwright/test';

/**
 * Finds texts that are cut off, overlapping texts or fields, unreachable controls, and controls that are too small for
 * a finger.
 */
export async function layoutFlawsOf(page: Page): Promise<string[]> {
  return [
    ...(await page.evaluate(cutTexts)).map((text) => `cut: ${text}`),
    ...(await page.evaluate(overlaps)).map((texts) => `overlap: ${texts}`),
    ...(await page.evaluate(outOfReach)).map((control) => `out of reach: ${control}`),
    ...(await page.evaluate(smallTargets)).map((control) => `small for a finger: ${control}`),
  ];
}

/**
 * Runs in the page. Finds texts whose end is cut off. The first text of a row or card is its name and must be complete.
 * Later texts may end in an ellipsis, and so may texts of several lines and, with a mouse, those with a tooltip.
 */
function cutTexts(): string[] {
  const TOLD = matchMedia('(pointer: coarse)').matches ? 'none' : '[title]:not([title=""])';
  const BEGINS = 'button, a, li, [role=button], [role=row], .row';
  const textsIn = (element: Element): Text[] => {
    const nodes = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    while (nodes.nextNode()) texts.push(nodes.currentNode as Text);
    return texts.filter((text) => text.data.trim() && !text.parentElement!.closest('.icon, .visually-hidden'));
  };
  const found: string[] = [];
  for (const element of document.querySelectorAll<HTMLElement>('page-stack > :not(.below) *, .cdk-overlay-pane *')) {
    const { clientWidth, scrollWidth } = element;
    // Skip inputs, in which the user can move the caret.
    if (clientWidth < 2 || scrollWidth < clientWidth + 2 || element.matches('input, .icon, .visually-hidden')) continue;
    const { overflowX, webkitLineClamp } = getComputedStyle(element);
    if (!/hidden|clip/.test(overflowX) || webkitLineClamp !== 'none' || element.closest(TOLD)) continue;
    if (!element.checkVisibility({ visibilityProperty: true, opacityProperty: true })) continue;
    let whole: Element = element;
    while (!whole.matches(BEGINS) && !whole.localName.includes('-')) whole = whole.parentElement!;
    const first = textsIn(whole)[0];
    if (!first || !element.contains(first)) continue;
    const range = document.createRange();
    range.selectNodeContents(first);
    const edge = element.getBoundingClientRect().right;
    if ([...range.getClientRects()].some(({ left, right }) => left < edge && right > edge + 2))
      found.push(`${first.data.trim()} <${whole.localName}>`);
  }
  return found;
}

/** Runs in the page. Finds texts or fields that cover each other, except positioned elements, which may float. */
function overlaps(): string[] {
  type Edges = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>;
  interface Piece {
    element: Element;
    box: Edges;
  }
  const collide = (one: Edges, other: Edges): boolean =>
    Math.min(one.right, other.right) - Math.max(one.left, other.left) > 3 &&
    Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top) > 5;
  /** The visible part, without what is scrolled away or clipped. */
  const shown = ({ element, box }: Piece): Edges => {
    let { left, right, top, bottom } = box;
    for (let at: Element | null = element; at; at = at.parentElement) {
      if (getComputedStyle(at).overflow === 'visible') continue;
      const clip = at.getBoundingClientRect();
      [left, right] = [Math.max(left, clip.left), Math.min(right, clip.right)];
      [top, bottom] = [Math.max(top, clip.top), Math.min(bottom, clip.bottom)];
    }
    return { left, right, top, bottom };
  };
  const floats = (element: Element, within: Element): boolean => {
    for (let at = element; at !== within; at = at.parentElement!)
      if (!/static|relative/.test(getComputedStyle(at).position)) return true;
    return false;
  };
  const standOnEachOther = (one: Piece, other: Piece): boolean => {
    if (one.element === other.element || !collide(one.box, other.box) || !collide(shown(one), shown(other)))
      return false;
    let common = one.element;
    while (!common.contains(other.element)) common = common.parentElement!;
    return [one, other].every(
      ({ element }) =>
        !floats(element, common) && element.checkVisibility({ visibilityProperty: true, opacityProperty: true }),
    );
  };

  const texts: Piece[] = [];
  const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (nodes.nextNode()) {
    const element = nodes.currentNode.parentElement!;
    if (!nodes.currentNode.textContent!.trim() || element.closest('script, style, svg, .icon, .visually-hidden'))
      continue;
    const range = document.createRange();
    range.selectNodeContents(nodes.currentNode);
    for (const box of range.getClientRects()) texts.push({ element, box });
  }
  const fields = [...document.querySelectorAll('input:not(.visually-hidden), textarea')].map((element) => ({
    element,
    box: element.getBoundingClientRect(),
  }));
  const found: string[] = [];
  for (const pieces of [texts, fields]) {
    pieces.sort((one, other) => one.box.top - other.box.top);
    pieces.forEach((one, index) => {
      for (let next = index + 1; next < pieces.length && pieces[next]!.box.top < one.box.bottom; next++)
        if (standOnEachOther(one, pieces[next]!))
          found.push([one, pieces[next]!].map(({ element }) => element.textContent!.trim() || element.id).join(' / '));
    });
  }
  return found;
}

/** Runs in the page. Finds controls outside the visible area that can't be scrolled into view. */
function outOfReach(): string[] {
  const found: string[] = [];
  for (const control of document.querySelectorAll<HTMLElement>('button, a[href], input, textarea')) {
    const { left, right, top, bottom, width, height } = control.getBoundingClientRect();
    // Controls that only appear with keyboard focus wait above or to the left of the page.
    if (width < 2 || height < 2 || right < 0 || bottom < 0 || control.closest('.below, .visually-hidden')) continue;
    let [across, down, hidden] = [true, true, false];
    for (let at = control.parentElement; at; at = at.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(at);
      const box = at.getBoundingClientRect();
      if (/auto|scroll/.test(overflowX) && at.scrollWidth > at.clientWidth) across = false;
      if (/auto|scroll/.test(overflowY) && at.scrollHeight > at.clientHeight) down = false;
      if (across && overflowX !== 'visible') hidden ||= right > box.right + 2 || left < box.left - 2;
      if (down && overflowY !== 'visible') hidden ||= bottom > box.bottom + 2 || top < box.top - 2;
    }
    if (hidden && control.checkVisibility({ visibilityProperty: true, opacityProperty: true }))
      found.push(control.getAttribute('aria-label') || control.textContent.trim() || control.id);
  }
  return found;
}

/** Runs in the page. Finds visible controls whose area for taps is smaller than 44px. */
function smallTargets(): string[] {
  if (!matchMedia('(pointer: coarse)').matches) return [];
  const LEAST = 44;
  const CONTROLS = 'button, a[href], input, textarea, [role=button], [role=tab], [role=menuitem]';
  const found: string[] = [];
  for (const control of document.querySelectorAll<HTMLInputElement>(CONTROLS)) {
    const box = control.getBoundingClientRect();
    const takes = (x: number, y: number): boolean => {
      const hit = document.elementFromPoint(x, y);
      return (
        !!hit &&
        (control.contains(hit) ||
          // The main button may cover a row, which can be scrolled.
          !!hit.closest('button.main') ||
          hit.closest('label')?.control === control ||
          // A text cursor means that a tap here focuses the field.
          (getComputedStyle(hit).cursor === 'text' && hit.parentElement!.contains(control)))
      );
    };
    const [x, y] = [box.left + box.width / 2, box.top + box.height / 2];
    const inSentence = [...control.parentElement!.childNodes].some(
      (node) => node.nodeType === Node.TEXT_NODE && node.textContent!.trim(),
    );
    if (control.disabled || inSentence || !takes(x, y)) continue;
    // Skip controls that are partly scrolled away.
    let inView = { left: 0, right: innerWidth, top: 0, bottom: innerHeight };
    for (let at = control.parentElement; at; at = at.parentElement) {
      if (getComputedStyle(at).overflow === 'visible') continue;
      const { left, right, top, bottom } = at.getBoundingClientRect();
      inView = {
        left: Math.max(inView.left, left),
        right: Math.min(inView.right, right),
        top: Math.max(inView.top, top),
        bottom: Math.min(inView.bottom, bottom),
      };
    }
    const { left, right, top, bottom } = inView;
    if (box.left < left || box.right > right || y - LEAST / 2 < top || y + LEAST / 2 > bottom) continue;
    const reach = (dx: number, dy: number): number => {
      let steps = 0;
      while (steps < LEAST && takes(x + dx * (steps + 1), y + dy * (steps + 1))) steps++;
      return steps;
    };
    const [across, down] = [reach(1, 0) + reach(-1, 0) + 1, reach(0, 1) + reach(0, -1) + 1];
    // If an edge is between two pixels, one is lost on each side.
    if (across < LEAST - 2 || down < LEAST - 2)
      found.push(`${control.getAttribute('aria-label') || control.textContent.trim() || control.id} ${across}×${down}`);
  }
  return found;
}
