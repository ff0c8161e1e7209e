/**
 * Prints the given HTML by loading it into a hidden iframe and calling print once it has loaded.
 */
const PAPER = '<!doctype html><style>body { font: 12pt/1.45 Arial, sans-serif } img { max-width: 100% }</style>';

/** Prints only the text, in a frame that runs no scripts. */
export function printMarkup(html: string): void {
  document.getElementById('text-for-print')?.remove();
  const frame = document.createElement('iframe');
  frame.id = 'text-for-print';
  frame.className = 'visually-hidden';
  frame.inert = true;
  // Without allow-modals the browser ignores print(), and without allow-same-origin this page
  // couldn't listen for "afterprint".
  frame.setAttribute('sandbox', 'allow-modals allow-same-origin');
  frame.srcdoc = PAPER + html;
  frame.onload = () => {
    frame.contentWindow?.addEventListener('afterprint', () => setTimeout(() => frame.remove()));
    frame.contentWindow?.print();
  };
  document.body.append(frame);
}
