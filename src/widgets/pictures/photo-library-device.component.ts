/*
 * Reads the phone's photos in parts while the user scrolls. read() starts with the component,
 * waits for the platform and asks for permission; then #readOn() appends a part, and does so again
 * when the end marker comes near the visible area. The state signal records whether reading is
 * under way, can go on, is finished or was refused.
 */
import { Component, effect, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { Screen } from '#core/navigation/screen';
import { PhotoLibraryUrlPipe } from '#core/pipes/photo-library-url.pipe';
import { Device, type LibraryPhoto } from '#platform/device/device';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/** How many photos are read at once: a few screens of four in a row. */
const PART = 60;

/** Selects photos of the phone. Closes with the selected ones, in the order of selection. */
@Component({
  selector: 'photo-library-device',
  imports: [PhotoLibraryUrlPipe, PageHeaderComponent, TranslatePipe],
  templateUrl: './photo-library-device.component.html',
  styleUrl: './photo-library-device.component.css',
})
export class PhotoLibraryDeviceComponent {
  readonly #device = inject(Device);
  readonly #platform = inject(PlatformService);
  readonly screen = inject<Screen<readonly LibraryPhoto[]>>(Screen);
  protected readonly end = viewChild<ElementRef<HTMLElement>>('end');

  protected readonly photos = signal<readonly LibraryPhoto[]>([]);
  protected readonly selected = signal<readonly LibraryPhoto[]>([]);
  protected readonly state = signal<'reading' | 'more' | 'whole' | 'refused'>('reading');
  /** Whether the first thumbnail has loaded. */
  protected readonly shows = signal(false);

  constructor() {
    void this.read();
    // Runs again when the marker is drawn or removed, so the observer follows the current element
    // and lets go of the former one.
    effect((onCleanup) => {
      const end = this.end()?.nativeElement;
      if (!end) return;
      const scrolled = new IntersectionObserver(([entry]) => entry?.isIntersecting && void this.#readOn(), {
        rootMargin: '600px',
      });
      scrolled.observe(end);
      onCleanup(() => scrolled.disconnect());
    });
  }

  /**
   * Compares by identity, so a photo counts as selected only as the very same object.
   */
  selectTargetItem(photo: LibraryPhoto): void {
    this.selected.update((selected) =>
      selected.includes(photo) ? selected.filter((other) => other !== photo) : [...selected, photo],
    );
  }

  protected async read(): Promise<void> {
    this.state.set('reading');
    await this.#platform.ready();
    // A failed request counts as a refusal.
    const allowed = await this.#platform.getStoragePermission().catch(() => false);
    if (allowed) await this.#readOn();
    else this.state.set('refused');
  }

  async #readOn(): Promise<void> {
    this.state.set('reading');
    try {
      // The number of photos already read is the offset: after the first 60, the next part starts
      // at 60.
      const part = await this.#device.libraryPhotos(this.photos().length, PART);
      this.photos.update((photos) => [...photos, ...part]);
      // A short part marks the end. With 150 photos the parts hold 60, 60 and 30; with exactly
      // 120, a third, empty part is needed to find out.
      this.state.set(part.length < PART ? 'whole' : 'more');
    } catch {
      // After an error the photos already read stay, and reading stops.
      this.state.set(this.photos().length ? 'whole' : 'refused');
    }
  }
}
