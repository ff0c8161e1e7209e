/*
 * Finds the id of a video in a typed or stored address and builds a new address around it, on the
 * hosts from the settings.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeResourceUrl } from '@angular/platform-browser';
import { settings } from '#platform/settings';

const { videoService } = settings;
/**
 * From "watch?v=ab-1&t=5" this captures "ab-1". The dots of the host are escaped to match only
 * dots.
 */
const VIDEO = new RegExp(`(?:${videoService.shortLinks.replaceAll('.', '\\.')}/|[?&]v=)([\\w-]*)`);

/** A video's thumbnail, or the address of its player. Empty if the address is not a known video. */
@Pipe({ name: 'videoUrl' })
export class VideoUrlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined, mode: 'thumbnail'): string | null;
  transform(address: string | null | undefined, mode: 'embed'): SafeResourceUrl | null;
  transform(address: string | null | undefined, mode: 'thumbnail' | 'embed'): string | SafeResourceUrl | null {
    const [, id] = VIDEO.exec(address ?? '') ?? [];
    if (id === undefined) return null;
    if (mode === 'thumbnail') return `http://${videoService.pictures}/vi/${id}/default.jpg`;
    // Angular rejects a plain string as a frame's source. Only the captured id, word characters
    // and hyphens, comes from the input.
    return mode === 'embed'
      ? this.#sanitizer.bypassSecurityTrustResourceUrl(`https://${videoService.player}/embed/${id}`)
      : null;
  }
}
