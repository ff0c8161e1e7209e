/** The longer side of the small copy that property photos have. */
export const TILE = 480;

/** The address under which the file store gives a picture at a size, in pixels. One that isn't stored yet stays as it is. */
export function pictureAt(address: string | null | undefined, size: number): string {
  return !address || /^(data|blob|file|content):|^(\.\/)?assets\//.test(address)
    ? (address ?? '')
    : `${address}=s${size}`;
}

/** The whole picture's address in place of one at a size that isn't to be had; nothing where it is whole already. */
export const wholeOf = (address: string): string | undefined =>
  /=s\d+$/.test(address) ? address.replace(/=s\d+$/, '') : undefined;
