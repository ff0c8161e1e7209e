import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeResourceUrl } from '@angular/platform-browser';

/** The source of an iframe or of media. Only "http" and "https" addresses are accepted. */
@Pipe({ name: 'trustedResourceUrl' })
export class TrustedResourceUrlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform<T>(address: T): T | SafeResourceUrl {
    return typeof address === 'string' && /^https?:\/\//i.test(address)
      ? this.#sanitizer.bypassSecurityTrustResourceUrl(address)
      : address;
  }
}
