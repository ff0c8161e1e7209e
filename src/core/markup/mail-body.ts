/** How many blocks are laid out together. */
const STRETCH = 200;
const ENDS_A_LINE = /^(P|DIV|BR|TABLE|UL|OL|BLOCKQUOTE|HR)$/;

/**
 * Prepares the e-mail's content for the place where it is shown. Call it before the element moves into its shadow root.
 */
export function prepareMailBody(bodyElement: HTMLElement, isMobile: boolean): void {
  // Keeps elements with "position: fixed" inside the e-mail.
  bodyElement.style.setProperty('will-change', 'transform', 'important');
  bodyElement.style.overflowWrap = 'break-word';
  for (const block of [bodyElement, ...bodyElement.querySelectorAll('div, blockquote, td')])
    if (block.childElementCount > 5 * STRETCH) layOutWhenNear(block);
  for (const picture of bodyElement.querySelectorAll('img')) {
    picture.loading = 'lazy';
    if (!isMobile) continue;
    picture.style.maxWidth = '100%';
    picture.style.height = 'auto';
  }
}

/** Lays out the start of a very long text at once, and each following part when the user scrolls near it. */
function layOutWhenNear(block: Element): void {
  let stretch: HTMLElement | undefined;
  let lines = 0;
  for (const node of [...block.childNodes]) {
    stretch?.append(node);
    if (!ENDS_A_LINE.test(node.nodeName) || ++lines % STRETCH) continue;
    stretch = block.appendChild(document.createElement('div'));
    stretch.style.cssText = 'content-visibility: auto; contain-intrinsic-block-size: auto 5000px; overflow-x: auto';
  }
}
