/**
 * On the screen a page scrolls inside a fixed frame, and paper would only show the part that is in
 * view. While printing, every frame around a scrolled part is as long as what it holds, and what
 * stands around the page stays away. A part that is longer on paper than on the screen says `data-print-whole`.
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

/** What the person looks at: the topmost dialog, else the open page. */
function shownScreen(): Element | undefined {
  return (
    [...document.querySelectorAll('.cdk-overlay-container .modal')].at(-1) ??
    document.querySelector('page-stack > .page:not(.below)') ??
    undefined
  );
}

/** Lays the shown screen out for paper; the function that it gives puts everything back. */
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
    // A table for paper may have a hundred thousand cells, and none of them scrolls.
    for (const scrolled of screen.querySelectorAll(':not([data-print-whole] > table *)')) {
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
