import PhotoSwipe, { type SlideData } from 'photoswipe';

export type SlideState = 'loading' | 'shown' | 'failed';

export interface SlidesOptions {
  /** An empty address gives an empty slide. */
  addresses: readonly string[];
  index: number;
  describe(index: number): string;
  /** Another slide is shown, or the state of its picture has changed. */
  onChange(index: number, state: SlideState): void;
  /** The user swiped down, pinched or clicked beside the picture. */
  onDismiss(): void;
}

/**
 * Swiping and zooming through pictures. The library needs the size of each picture, which records don't have, so a
 * slide stays empty until its picture has loaded. Only the neighbors of the current picture are loaded.
 */
export class Slides {
  readonly #library: PhotoSwipe;
  readonly #options: SlidesOptions;
  readonly #fetched = new Map<number, { state: SlideState; image: HTMLImageElement }>();
  #removed = false;

  constructor(element: HTMLElement, options: SlidesOptions) {
    this.#options = options;
    const library = (this.#library = new PhotoSwipe({
      dataSource: options.addresses.map(() => ({})),
      index: options.index,
      appendToEl: element,
      getViewportSizeFn: () => ({ x: element.clientWidth, y: element.clientHeight }),
      showHideAnimationType: 'none',
      zoomAnimationDuration: 200,
      bgOpacity: 0,
      wheelToZoom: true,
      secondaryZoomLevel: ({ fit }) => Math.max(1, fit * 2),
      tapAction: false,
      // The dialog around it handles keys, focus and buttons.
      escKey: false,
      arrowKeys: false,
      trapFocus: false,
      returnFocus: false,
    }));
    library.on('uiRegister', () => (library.ui!.uiElementsData = []));
    library.addFilter('itemData', (_, index) => this.#slide(index));
    library.on('change', () => this.#tell());
    library.on('close', () => this.#removed || options.onDismiss());
    library.init();
    library.element!.removeAttribute('role');
  }

  goTo(index: number): void {
    if (index !== this.#library.currIndex) this.#library.goTo(index);
  }

  toggleZoom(): void {
    this.#library.toggleZoom();
  }

  /** Call it when the available space has changed, such as by a longer description. */
  resize(): void {
    this.#library.updateSize();
  }

  retry(): void {
    this.#fetched.delete(this.#library.currIndex);
    this.#library.refreshSlideContent(this.#library.currIndex);
    this.#tell();
  }

  remove(): void {
    this.#removed = true;
    this.#library.destroy();
  }

  #slide(index: number): SlideData {
    const src = this.#options.addresses[index];
    if (!src) return { html: '' };
    const { state, image } = this.#fetched.get(index) ?? this.#fetch(index, src);
    if (state !== 'shown') return { html: '' };
    return { src, width: image.naturalWidth, height: image.naturalHeight, alt: this.#options.describe(index) };
  }

  #fetch(index: number, src: string): { state: SlideState; image: HTMLImageElement } {
    const fetched = { state: 'loading' as SlideState, image: new Image() };
    fetched.image.onload = fetched.image.onerror = () => {
      if (this.#removed) return;
      fetched.state = fetched.image.naturalWidth ? 'shown' : 'failed';
      this.#library.refreshSlideContent(index);
      this.#tell();
    };
    fetched.image.src = src;
    this.#fetched.set(index, fetched);
    return fetched;
  }

  #tell(): void {
    const index = this.#library.currIndex;
    this.#options.onChange(
      index,
      this.#options.addresses[index] ? (this.#fetched.get(index)?.state ?? 'loading') : 'failed',
    );
  }
}
