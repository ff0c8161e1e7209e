import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeResourceUrl } from '@angular/platform-browser';

/** The source of a frame or of media; only the web's own addresses are trusted. */
@Pipe({ name: 'trustedResourceUrl' })
export class TrustedResourceUrlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform<T>(address: T): T | SafeResourceUrl {
    return typeof address === 'string' && /^https?:\/\//i.test(address)
      ? this.#sanitizer.bypassSecurityTrustResourceUrl(address)
      : address;
  }
}
