/** The longer side of the small copy that property photos have. */
export const TILE = 480;

/** The address under which the file store gives a picture at a size, in pixels. One that isn't stored yet stays as it is. */
export function pictureAt(address: string | null | undefined, size: number): string {
  return !address || /^(data|blob|file|content):|^(\.\/)?assets\//.test(address)
    ? (address ?? '')
    : `${address}=s${size}`;
}

/** Stands where there is no picture. */
export const NO_PICTURE = 'assets/images/image-not-found.png';

/** What to show for an address that has failed: the whole picture, where it was asked for at a size. */
export const anotherFor = (address: string, none = NO_PICTURE): string =>
  /=s\d+$/.test(address) ? address.replace(/=s\d+$/, '') : none;

/** For the `error` of an `<img>`. */
export function showAnother(picture: HTMLImageElement): void {
  if (!picture.src.endsWith(NO_PICTURE)) picture.src = anotherFor(picture.src);
}
