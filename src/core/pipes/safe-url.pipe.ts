import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { isSafeAddress } from '#platform/device/safe-address';

/** Marks an address of a link or picture as safe, including those of files on the device. Null for unsafe addresses. */
@Pipe({ name: 'safeUrl' })
export class SafeUrlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined, convert = false): SafeUrl | null {
    if (!address || !isSafeAddress(address)) return null;
    return this.#sanitizer.bypassSecurityTrustUrl(convert ? prepareSafeUrl(address) : address);
  }
}
