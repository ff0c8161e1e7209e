/** Hands a file to the browser's download. */
export function saveFile(content: Blob, name: string): void {
  const link = Object.assign(document.createElement('a'), { href: URL.createObjectURL(content), download: name });
  link.click();
  // The download reads the address a little later.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
