/** Makes a text area as high as its text, up to a limit. Gives its height. */
export function growToText(area: HTMLTextAreaElement, maxHeight = Infinity): number {
  area.style.height = 'auto';
  const height = Math.min(area.scrollHeight, maxHeight);
  area.style.height = `${height}px`;
  return height;
}
