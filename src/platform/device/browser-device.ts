import { Injectable } from '@angular/core';
import { NEVER } from 'rxjs';
import { Device } from './device';

/** What a browser can do of it. */
@Injectable()
export class BrowserDevice extends Device {
  override readonly dataDirectory = '';
  override readonly externalRootDirectory = '';
  override readonly backButton = NEVER;

  override async ready(): Promise<void> {
    if (document.readyState === 'loading') await new Promise((done) => document.addEventListener('DOMContentLoaded', done, { once: true }));
  }

  override async connectionType(): Promise<string> {
    return navigator.onLine ? 'wifi' : 'none';
  }

  override async photoLibraryPermission(): Promise<boolean> {
    return true;
  }

  override hideSplashScreen(): void {}
  override styleStatusBar(): void {}
  override ignoreSystemTextZoom(): void {}
  override exitApp(): void {}

  override dial(): Promise<void> {
    return Promise.reject(new Error('no phone'));
  }

  override print(): undefined {}

  override openInSystem(address: string): void {
    // A telephone address hands over to another program; a window for it would stay empty.
    if (/^(tel|mailto|sms):/.test(address)) location.href = address;
    else window.open(address, '_blank', 'noopener');
  }
}
