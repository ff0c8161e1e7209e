/** Fits an e-mail's content element to where it is shown, before it moves into its shadow root. */
export function prepareMailBody(bodyElement: HTMLElement, isMobile: boolean): void {
  // Holds what the e-mail's own style sheets fix to the window.
  bodyElement.style.setProperty('will-change', 'transform', 'important');
  bodyElement.style.overflowWrap = 'anywhere';
  for (const picture of bodyElement.querySelectorAll('img')) {
    picture.loading = 'lazy';
    if (!isMobile) continue;
    picture.style.maxWidth = '100%';
    picture.style.height = 'auto';
  }
}
