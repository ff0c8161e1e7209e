import type { SafeResourceUrl } from '@angular/platform-browser';

export interface Picture {
  url: string;
  /** A plain text below the picture. */
  description?: string | null;
  /** The page to embed for a video or a tour, made by `videoUrl` or `trustedResourceUrl`. */
  frame?: SafeResourceUrl | null;
}
