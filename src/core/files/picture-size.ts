/** Longest side in pixels of a property photo's small copy. */
export const TILE = 480;

/**
 * The address of a stored picture, scaled to a size in pixels. Pictures that aren't uploaded yet keep their address.
 */
export function pictureAt(address: string | null | undefined, size: number): string {
  return !address || /^(data|blob|file|content):|^(\.\/)?assets\//.test(address)
    ? (address ?? '')
    : `${address}=s${size}`;
}

/** The address of a photo's small copy. Only photos from the file store of our services have one. */
export const tileOf = (address: string): string =>
  /^(https?:\/\/[^/]+)?\/files\//.test(address) ? pictureAt(address, TILE) : address;

/** Shown in place of a missing picture. */
export const NO_PICTURE = 'assets/images/image-not-found.png';

/**
 * The next address to try after one failed: the picture in full size if a scaled copy was missing, else the
 * placeholder.
 */
export const anotherFor = (address: string, none = NO_PICTURE): string =>
  /=s\d+$/.test(address) ? address.replace(/=s\d+$/, '') : none;

/** Call it on the `error` event of an `<img>`. A picture that failed offline is loaded when the connection is back. */
export function showAnother(picture: HTMLImageElement): void {
  const failed = picture.src;
  if (failed.includes(NO_PICTURE)) return;
  // Names the failed picture, because the element may show another record when the connection is back.
  const placeholder = `${NO_PICTURE}#${anotherFor(failed, failed)}`;
  picture.src = anotherFor(failed, placeholder);
  if (navigator.onLine) return;
  const load = (): void => {
    if (picture.isConnected && picture.src.endsWith(placeholder)) picture.src = failed;
  };
  addEventListener('online', load, { once: true });
}
