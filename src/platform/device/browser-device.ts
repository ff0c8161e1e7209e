import { Injectable } from '@angular/core';
import { NEVER } from 'rxjs';
import type { Position } from '../maps/maps';
import { Device, type LibraryPhoto, type LibraryPhotoSize, type PictureRequest, type Shared } from './device';
import { isSafeAddress } from './safe-address';
import { saveFile } from './save-file';

/** Loaded on demand: the first screen needs no pictures. */
const loadPictures = () => import('./browser-pictures');

@Injectable()
export class BrowserDevice extends Device {
  override readonly dataDirectory = '';
  override readonly externalRootDirectory = '';
  override readonly backButton = NEVER;
  override readonly canShare = 'share' in navigator;

  override async ready(): Promise<void> {
    if (document.readyState === 'loading')
      await new Promise((done) => document.addEventListener('DOMContentLoaded', done, { once: true }));
  }

  override async connectionType(): Promise<string> {
    return navigator.onLine ? 'wifi' : 'none';
  }

  /** Ignores the directory: the browser decides where downloads go. */
  override async writeFile(_directory: string, name: string, content: Blob): Promise<void> {
    saveFile(content, name);
  }

  override async getPicture(request: PictureRequest): Promise<string> {
    return (await loadPictures()).getPicture(request);
  }

  override async photoLibraryPermission(): Promise<boolean> {
    return true;
  }

  override async libraryPhotos(from: number, count: number): Promise<LibraryPhoto[]> {
    return (await loadPictures()).libraryPhotos(from, count);
  }

  override async libraryPhoto(id: string, size?: LibraryPhotoSize): Promise<Blob> {
    return (await loadPictures()).libraryPhoto(id, size);
  }

  override async saveToLibrary(picture: Blob, album: string): Promise<void> {
    saveFile(picture, album);
  }

  override async position(): Promise<Position> {
    const { coords } = await new Promise<GeolocationPosition>((found, failed) =>
      navigator.geolocation.getCurrentPosition(found, failed, { enableHighAccuracy: true, timeout: 15_000 }),
    );
    return { latitude: coords.latitude, longitude: coords.longitude };
  }

  override share(what: Shared): Promise<void> {
    return navigator.share(what).catch(() => undefined);
  }

  override keepStores(): void {
    (navigator.storage as StorageManager | undefined)?.persist?.().catch(() => undefined);
  }

  override hideSplashScreen(): void {}
  override styleStatusBar(): void {}
  override ignoreSystemTextZoom(): void {}
  override exitApp(): void {}

  override dial(): Promise<void> {
    return Promise.reject(new Error('no phone'));
  }

  /** Some browsers return from print() before they have read the page, but all fire "afterprint". */
  override print(): Promise<boolean> {
    return new Promise((done) => {
      addEventListener('afterprint', () => done(true), { once: true });
      window.print();
    });
  }

  override openInSystem(address: string): boolean {
    // The system opens these in another program; a new window would stay empty.
    if (/^(tel|mailto|sms|maps|google\.navigation):/.test(address)) {
      location.href = address;
      return true;
    }
    if (!address || !isSafeAddress(address)) return true;
    return !!openWindow(address);
  }

  override async openWhenKnown(address: Promise<string>): Promise<void> {
    const opened = openWindow('');
    let known = '';
    try {
      known = await address;
    } finally {
      if (!known || !isSafeAddress(known)) opened?.close();
      else if (opened) opened.location.replace(known);
      else this.openInSystem(known);
    }
  }
}

/**
 * Clears `opener`, so that the new page can't control this window. The option "noopener" would always return null, also
 * for an opened window. It always opens a new one: a window with a name couldn't be used for a second address.
 */
function openWindow(address: string): Window | null {
  const opened = window.open(address, '_blank');
  if (opened) opened.opener = null;
  return opened;
}
