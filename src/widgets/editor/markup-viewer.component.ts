import {
  afterRenderEffect,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { cleanDocument } from '#core/markup/clean-markup';

/** Keeps the app's styles out. The document's own styles come after these and win. */
const GROUND = `
  :host { all: initial; display: flow-root; color: #17242e; font: 14px/1.45 'Inter Variable', system-ui, sans-serif }
  :where(body) { display: flow-root; margin: 0 }
  :where(a) { color: #1f6aa5 }
  :where(blockquote) { margin: 8px 0; padding-left: 12px; border-left: 2px solid #bfd0dd }`;
const LARGEST = 2;

/**
 * Shows HTML from elsewhere, such as an e-mail: `<markup-viewer [html]="statement.body" />`. It keeps its style sheets,
 * but can't run scripts, restyle the app or leave its pane. Wide content is scaled down to fit; users zoom with two
 * fingers.
 */
@Component({
  selector: 'markup-viewer',
  template: '<div #sheet [attr.id]="name() || null" [class]="name()"></div>',
  styles: `
    /* A document can restyle the host of its shadow root, so the limits belong to the element around it. */
    :host {
      display: block;
      overflow: auto hidden;
      contain: paint inline-size;
      touch-action: pan-x pan-y;
    }
    @media print {
      :host {
        overflow: visible;
      }
    }
  `,
  host: { '(touchstart)': 'pinch($event, true)', '(touchmove)': 'pinch($event, false)' },
})
export class MarkupViewerComponent {
  readonly html = input<string | null>();
  /** The id and class of the element that isolates the content. */
  readonly name = input('');
  /** Changes the cleaned content before it is shown. */
  readonly prepare = input<(content: HTMLElement) => void>();

  readonly #pane = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly sheet = viewChild.required<ElementRef<HTMLElement>>('sheet');
  #paneWidth = 0;
  #fitting = 1;
  #zoom = 1;
  #zoomPerPixel = 0;
  #frame = 0;

  constructor() {
    afterRenderEffect(() => {
      const html = this.html();
      untracked(() => this.#show(html ?? ''));
    });
    const sizes = new ResizeObserver(() => this.#pane.clientWidth !== this.#paneWidth && this.#fitSoon());
    sizes.observe(this.#pane);
    inject(DestroyRef).onDestroy(() => {
      sizes.disconnect();
      cancelAnimationFrame(this.#frame);
    });
  }

  protected pinch({ touches }: TouchEvent, begins: boolean): void {
    const [one, other] = [touches[0], touches[1]];
    if (!one || !other) return;
    const distance = Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) || 1;
    if (begins) this.#zoomPerPixel = this.#zoom / distance;
    const zoom = Math.min(LARGEST, Math.max(this.#fitting, this.#zoomPerPixel * distance));
    // Keep the point between the fingers in place.
    const middle = (one.clientX + other.clientX) / 2 - this.#pane.getBoundingClientRect().left;
    const left = ((this.#pane.scrollLeft + middle) * zoom) / this.#zoom - middle;
    this.#setZoom(zoom);
    this.#pane.scrollLeft = left;
  }

  #show(html: string): void {
    const sheet = this.sheet().nativeElement;
    const root = sheet.shadowRoot ?? sheet.attachShadow({ mode: 'open' });
    const ground = Object.assign(document.createElement('style'), { textContent: GROUND });
    // A real `body`, so that the document's styles for it apply.
    const content = document.createElement('body');
    content.append(cleanDocument(html));
    content.addEventListener('load', () => this.#zoom === this.#fitting && this.#fitSoon(), { capture: true });
    this.prepare()?.(content);
    root.replaceChildren(ground, content);
    this.#fit();
  }

  #fitSoon(): void {
    cancelAnimationFrame(this.#frame);
    this.#frame = requestAnimationFrame(() => this.#fit());
  }

  #fit(): void {
    const sheet = this.sheet().nativeElement;
    sheet.style.cssText = '';
    this.#paneWidth = this.#pane.clientWidth;
    const needed = sheet.scrollWidth;
    this.#fitting = this.#zoom = this.#paneWidth && needed > this.#paneWidth ? this.#paneWidth / (needed + 1) : 1;
    if (this.#fitting === 1) return;
    sheet.style.width = `${needed}px`;
    this.#setZoom(this.#fitting);
    // Several tries: thin lines and small letters shrink less than the rest.
    for (let tries = 3; tries && this.#pane.scrollWidth > this.#paneWidth; tries--)
      this.#setZoom((this.#fitting *= this.#paneWidth / (this.#pane.scrollWidth + 2)));
  }

  #setZoom(zoom: number): void {
    this.#zoom = zoom;
    this.sheet().nativeElement.style.zoom = String(zoom);
  }
}
