import { inject, Injectable } from '@angular/core';
import { from, map, NEVER, concat, type Observable, of } from 'rxjs';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';

/** "Browser" always asks the server; "Mobile" may keep records on the device. */
export const PlatformType = { Mobile: 0, Browser: 1 } as const;
export type PlatformType = (typeof PlatformType)[keyof typeof PlatformType];

/** "core" is a desktop browser, touch laptops included. */
export type PlatformName = 'mobile' | 'mobileweb' | 'core';

interface Surroundings {
  nativeShell: boolean;
  /** Started from the home screen, without a browser's address bar. */
  standsAlone: boolean;
  userAgent: string;
  touchPoints: number;
}

/** The names of the platform, detected from the device. */
export function platformNames({ nativeShell, standsAlone, userAgent, touchPoints }: Surroundings): readonly string[] {
  // iPads say that they are Macintoshes, but no Macintosh has a touch screen.
  const ios = /iPhone|iPad|iPod/.test(userAgent) || (/Macintosh/.test(userAgent) && touchPoints > 1);
  const system = ios ? ['ios'] : /Android/.test(userAgent) ? ['android'] : [];
  if (nativeShell) return ['mobile', ...system];
  if (!system.length) return ['core'];
  return ['mobile', standsAlone ? 'homescreen' : 'mobileweb', ...system];
}

@Injectable({ providedIn: 'root' })
export class PlatformService {
  readonly #device = inject(Device);
  readonly #names = platformNames({
    nativeShell:
      settings.actAsInstalledApp ||
      !!(window as { Capacitor?: { isNativePlatform?(): boolean } }).Capacitor?.isNativePlatform?.(),
    standsAlone:
      !!(navigator as { standalone?: boolean }).standalone ||
      !!globalThis.matchMedia?.('(display-mode: standalone)').matches,
    userAgent: navigator.userAgent,
    touchPoints: navigator.maxTouchPoints,
  });

  readonly platformType = PlatformType;
  readonly name: PlatformName = this.is('mobileweb') ? 'mobileweb' : this.is('mobile') ? 'mobile' : 'core';
  readonly type: PlatformType = this.name === 'core' ? PlatformType.Browser : PlatformType.Mobile;
  /** Whether this is the app on a phone's or tablet's home screen or from a store, not a page in a browser. */
  readonly isInstalledApp = this.name === 'mobile';

  ready(): Promise<void> {
    return this.#device.ready();
  }

  is(platformName: string): boolean {
    return this.#names.includes(platformName);
  }

  /** Emits once. Desktop browsers always count as connected. */
  hasConnection(): Observable<boolean> {
    if (!this.is('mobile')) return concat(of(true), NEVER);
    const connected = from(this.ready().then(() => this.#device.connectionType())).pipe(
      map((type) => type !== 'none' && type !== 'unknown'),
    );
    return concat(connected, NEVER);
  }

  getRootDirectory(): string {
    return this.is('android') ? this.#device.externalRootDirectory : this.#device.dataDirectory;
  }

  getStoragePermission(): Promise<boolean> {
    return this.#device.photoLibraryPermission();
  }
}
