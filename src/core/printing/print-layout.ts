/**
 * On the screen, a page scrolls inside a fixed frame, and only the visible part would be printed. While printing, these
 * styles expand all frames around scrolled content and hide everything around the page. Set `data-print-whole` on
 * elements that are higher on paper than on the screen, and `data-print-as-shown` on those that keep their size.
 */
const STYLES = `
  @media print {
    html, body, [data-print] {
      position: relative !important;
      inset: auto !important;
      block-size: auto !important;
      max-block-size: none !important;
      min-block-size: fit-content !important;
      overflow: visible !important;
      contain: none !important;
      transform: none !important;
      animation: none !important;
      background: none !important;
      box-shadow: none !important;
    }
    tr, li, img { break-inside: avoid; }
    [data-print='column'] { display: block !important; }
    [data-print-away] { display: none !important; }
    * { print-color-adjust: exact; -webkit-print-color-adjust: exact; }
  }`;

export type Orientation = 'landscape' | 'portrait';

/** The topmost dialog, else the open page. */
function shownScreen(): Element | undefined {
  return (
    [...document.querySelectorAll('.cdk-overlay-container .modal')].at(-1) ??
    document.querySelector('page-stack > .page:not(.below)') ??
    undefined
  );
}

/** Prepares the shown screen for printing. Returns a function that undoes it. */
export function layOutForPrint(orientation?: Orientation): () => void {
  const styles = document.createElement('style');
  styles.textContent = STYLES + (orientation ? `@page { size: ${orientation}; }` : '');
  const changed: Element[] = [];
  const mark = (element: Element, name: string, value = ''): void => {
    element.setAttribute(name, value);
    changed.push(element);
  };
  const markFrame = (element: Element): void => {
    if (element.hasAttribute('data-print')) return;
    const { display, flexDirection } = getComputedStyle(element);
    mark(element, 'data-print', display.endsWith('flex') && flexDirection.startsWith('column') ? 'column' : 'frame');
  };

  const screen = shownScreen();
  if (screen) {
    // Skip tables that print whole: they may have a hundred thousand cells, and none of them scrolls.
    for (const scrolled of screen.querySelectorAll(':not([data-print-whole] > table *, [data-print-as-shown] *)')) {
      if (!scrolled.hasAttribute('data-print-whole') && !scrollsDown(scrolled)) continue;
      for (let frame: Element | null = scrolled; frame && frame !== screen; frame = frame.parentElement)
        markFrame(frame);
    }
    for (let frame: Element | null = screen; frame && frame !== document.body; frame = frame.parentElement) {
      markFrame(frame);
      for (const neighbour of frame.parentElement?.children ?? [])
        if (neighbour !== frame) mark(neighbour, 'data-print-away');
    }
  }
  document.head.append(styles);
  return () => {
    styles.remove();
    for (const element of changed) {
      element.removeAttribute('data-print');
      element.removeAttribute('data-print-away');
    }
  };
}

function scrollsDown(element: Element): boolean {
  return element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY);
}
