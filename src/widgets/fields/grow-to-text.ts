/** Sets the height of a text area to that of its text, up to a limit. Returns the height. */
export function growToText(area: HTMLTextAreaElement, maxHeight = Infinity): number {
  area.style.height = 'auto';
  const height = Math.min(area.scrollHeight, maxHeight);
  area.style.height = `${height}px`;
  return height;
}
