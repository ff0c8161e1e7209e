import { Injectable } from '@angular/core';
import { NEVER } from 'rxjs';
import type { Position } from '../maps/maps';
import { Device, type LibraryPhoto, type LibraryPhotoSize, type PictureRequest, type Shared } from './device';
import { isSafeAddress } from './safe-address';
import { saveFile } from './save-file';

/** Left out of the first screen, which needs no pictures. */
const loadPictures = () => import('./browser-pictures');

/** What a browser can do of it. */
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

  /** The browser alone decides where a file goes. */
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

  /** Some browsers go on at once and read the page later; all of them tell when they are done. */
  override print(): Promise<boolean> {
    return new Promise((done) => {
      addEventListener('afterprint', () => done(true), { once: true });
      window.print();
    });
  }

  override openInSystem(address: string): boolean {
    // An address of the telephone or the maps hands over to another program; a window for it would stay empty.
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

/** It can't reach this window. Asked for with "noopener", the browser wouldn't tell whether it refused. */
function openWindow(address: string): Window | null {
  const opened = window.open(address, '_blank');
  if (opened) opened.opener = null;
  return opened;
}
