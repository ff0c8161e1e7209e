/** So many blocks are laid out at a time. */
const STRETCH = 200;
const ENDS_A_LINE = /^(P|DIV|BR|TABLE|UL|OL|BLOCKQUOTE|HR)$/;

/** Fits an e-mail's content element to where it is shown, before it moves into its shadow root. */
export function prepareMailBody(bodyElement: HTMLElement, isMobile: boolean): void {
  // Holds what the e-mail's own style sheets fix to the window.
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

/** Of a very long text only the beginning is laid out at once, and the rest as the reader comes near it. */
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
