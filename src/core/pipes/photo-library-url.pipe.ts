import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';

/** Trusts addresses of the device's photo library. Angular checks all others. */
@Pipe({ name: 'photoLibraryUrl' })
export class PhotoLibraryUrlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined): string | SafeUrl | null {
    if (!address?.startsWith('cdvphotolibrary:')) return address ?? null;
    return this.#sanitizer.bypassSecurityTrustUrl(address);
  }
}
