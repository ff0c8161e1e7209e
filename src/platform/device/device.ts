import type { Observable } from 'rxjs';

/** The phone or tablet around the app; in a browser most of it is the browser itself. */
export abstract class Device {
  /** Resolves when the device's services can be called. */
  abstract ready(): Promise<void>;
  /** "none" and "unknown" stand for no connection. */
  abstract connectionType(): Promise<string>;
  /** The directories for files that the user keeps: the app's own, and the shared storage's root. */
  abstract readonly dataDirectory: string;
  abstract readonly externalRootDirectory: string;
  /** Asks for the photo library; resolves with whether it may be read and written. */
  abstract photoLibraryPermission(): Promise<boolean>;
  abstract hideSplashScreen(): void;
  /** Keeps the page clear of the status bar and colours it. */
  abstract styleStatusBar(color: string): void;
  /** Keeps the text at the size that the layouts are made for. */
  abstract ignoreSystemTextZoom(): void;
  /** The device's back button. */
  abstract readonly backButton: Observable<void>;
  abstract exitApp(): void;
  /** Dials through the phone; rejects where that isn't possible. */
  abstract dial(number: string): Promise<void>;
  /** Prints the page; nothing where the device has no printer service. */
  abstract print(options: { orientation: 'landscape' | 'portrait' }): Promise<boolean> | undefined;
  /** Opens an address outside the app. */
  abstract openInSystem(address: string): void;
}
