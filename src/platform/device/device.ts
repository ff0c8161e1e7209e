import type { Observable } from 'rxjs';
import type { Position } from '../maps/maps';

export interface PictureRequest {
  source: 'camera' | 'library';
  /** Percent. */
  quality: number;
  /** The picture is made no larger than this; its proportions stay. */
  targetWidth: number;
  targetHeight: number;
}

/** A photo of the device's library. */
export interface LibraryPhoto {
  id: string;
  fileName: string;
  /** An address that only the device knows. */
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

/** The phone or tablet around the app; in a browser most of it is the browser itself. */
export abstract class Device {
  /** Resolves when the device's services can be called. */
  abstract ready(): Promise<void>;
  /** "none" and "unknown" stand for no connection. */
  abstract connectionType(): Promise<string>;
  /** The directories for files that the user keeps: the app's own, and the shared storage's root. */
  abstract readonly dataDirectory: string;
  abstract readonly externalRootDirectory: string;
  /** Writes a file into a directory, which is made when it isn't there. */
  abstract writeFile(directory: string, name: string, content: Blob): Promise<void>;
  /** Takes or picks a picture and gives it upright, as the base64 text of a JPEG; rejects when the person backs out. */
  abstract getPicture(request: PictureRequest): Promise<string>;
  /** Asks for the photo library; resolves with whether it may be read and written. */
  abstract photoLibraryPermission(): Promise<boolean>;
  /** The library's photos, newest first, one part after the other; an empty part is the end. */
  abstract libraryPhotos(from: number, count: number): Promise<LibraryPhoto[]>;
  /** One photo of the library, whole or made smaller. */
  abstract libraryPhoto(id: string, size?: LibraryPhotoSize): Promise<Blob>;
  /** Keeps a picture in an album of the library. */
  abstract saveToLibrary(picture: Blob, album: string): Promise<void>;
  /** Where the device is; rejects when the person doesn't allow it, or it can't be found. */
  abstract position(): Promise<Position>;
  /** Whether the system has a sheet by which something is handed to another app. */
  abstract readonly canShare: boolean;
  /** Opens that sheet. Who closes it has changed their mind; that is no failure. */
  abstract share(what: Shared): Promise<void>;
  /** Asks the system not to clear the app's stores when room runs short: they hold what hasn't been sent yet. */
  abstract keepStores(): void;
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
  /** Prints the page; resolves, once the page has been read, with whether it went to a printer. */
  abstract print(options: { orientation: 'landscape' | 'portrait' }): Promise<boolean>;
  /**
   * Opens an address outside the app. An empty one opens nothing, nor does one that could act by itself. False where
   * the browser refused the window, as Safari does after a request.
   */
  abstract openInSystem(address: string): boolean;
  /**
   * The same for an address that must be asked for: browsers open a window only within the tap. Call it there, with
   * the request; it fails as the request does.
   */
  abstract openWhenKnown(address: Promise<string>): Promise<void>;
}
