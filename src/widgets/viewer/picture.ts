import type { SafeResourceUrl } from '@angular/platform-browser';

export interface Picture {
  url: string;
  /** Stands under the picture, as text. */
  description?: string | null;
  /** A video or a tour: the page that shows in place of a picture, from `videoUrl` or `trustedResourceUrl`. */
  frame?: SafeResourceUrl | null;
}
