import type { Observable } from 'rxjs';
import type { Position } from '../maps/maps';

export interface PictureRequest {
  source: 'camera' | 'library';
  /** Percent. */
  quality: number;
  /** The picture is scaled down to fit into this size and keeps its proportions. */
  targetWidth: number;
  targetHeight: number;
}

export interface LibraryPhoto {
  id: string;
  fileName: string;
  /** A local address that works only on this device. */
  thumbnailURL: string;
}

export interface LibraryPhotoSize {
  width: number;
  height: number;
  /** From 0 to 1. */
  quality: number;
}

export interface Shared {
  url?: string;
  files?: File[];
  title?: string;
  text?: string;
}

/** What the phone, tablet or browser can do for the app. */
export abstract class Device {
  /** Resolves when the device's services can be called. */
  abstract ready(): Promise<void>;
  /** The kind of connection, such as "wifi"; "none" and "unknown" count as offline. */
  abstract connectionType(): Promise<string>;
  /** Where user files are stored: the app's own directory, and the root of the shared storage. */
  abstract readonly dataDirectory: string;
  abstract readonly externalRootDirectory: string;
  /** Writes a file and creates the directory where it is missing. */
  abstract writeFile(directory: string, name: string, content: Blob): Promise<void>;
  /** Takes or picks a picture. Resolves with an upright JPEG as base64 text; rejects when the user cancels. */
  abstract getPicture(request: PictureRequest): Promise<string>;
  /** Asks the user for access to the photo library; resolves with whether it was granted. */
  abstract photoLibraryPermission(): Promise<boolean>;
  /** One page of the library's photos, newest first; an empty page is the end. */
  abstract libraryPhotos(from: number, count: number): Promise<LibraryPhoto[]>;
  /** One photo of the library, scaled down where `size` is given. */
  abstract libraryPhoto(id: string, size?: LibraryPhotoSize): Promise<Blob>;
  abstract saveToLibrary(picture: Blob, album: string): Promise<void>;
  /** The device's location; rejects when the user doesn't allow it, or it can't be found. */
  abstract position(): Promise<Position>;
  /** Whether the system can share content with other apps. */
  abstract readonly canShare: boolean;
  /** Opens the system's share sheet; also resolves when the user closes it without sharing. */
  abstract share(what: Shared): Promise<void>;
  /** Asks the system to keep the app's storage when space runs short: it may hold changes that haven't been sent. */
  abstract keepStores(): void;
  abstract hideSplashScreen(): void;
  /** Keeps the page below the status bar and colors the bar. */
  abstract styleStatusBar(color: string): void;
  /** Ignores the system's text zoom, which the layouts aren't made for. */
  abstract ignoreSystemTextZoom(): void;
  abstract readonly backButton: Observable<void>;
  abstract exitApp(): void;
  /** Starts a phone call; rejects on devices that can't. */
  abstract dial(number: string): Promise<void>;
  /** Prints the page; resolves with whether it was sent to a printer. */
  abstract print(options: { orientation: 'landscape' | 'portrait' }): Promise<boolean>;
  /**
   * Opens an address outside the app. Ignores empty and unsafe addresses, such as "javascript:". Returns false when the
   * browser blocked the window, as Safari does after a request.
   */
  abstract openInSystem(address: string): boolean;
  /**
   * Opens an address that a request has yet to deliver. Call it within the tap, since browsers block windows that open
   * later; it opens an empty window, then loads the address. Rejects when the request fails.
   */
  abstract openWhenKnown(address: Promise<string>): Promise<void>;
}
