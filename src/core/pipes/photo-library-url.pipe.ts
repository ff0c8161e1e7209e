import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';

/** The device's photo library has addresses of its own, which the page trusts; any other goes through its usual check. */
@Pipe({ name: 'photoLibraryUrl' })
export class PhotoLibraryUrlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined): string | SafeUrl | null {
    if (address === null || address === undefined) return null;
    return /^[a-z]*photolibrary:/i.test(address) ? this.#sanitizer.bypassSecurityTrustUrl(address) : address;
  }
}
