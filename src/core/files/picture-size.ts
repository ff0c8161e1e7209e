/** The address under which the file store gives a picture at a size, in pixels. One that isn't stored yet stays as it is. */
export function pictureAt(address: string | null | undefined, size: number): string {
  return !address || address.startsWith('data:') ? (address ?? '') : `${address}=s${size}`;
}
