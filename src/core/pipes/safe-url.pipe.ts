import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { isSafeAddress } from '#platform/device/safe-address';

/** An address for links and pictures, those of the device and in memory included; nothing for one that isn't safe. */
@Pipe({ name: 'safeUrl' })
export class SafeUrlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform(address: string | null | undefined, convert = false): SafeUrl | null {
    if (!address || !isSafeAddress(address)) return null;
    return this.#sanitizer.bypassSecurityTrustUrl(convert ? prepareSafeUrl(address) : address);
  }
}
