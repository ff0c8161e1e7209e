import type { Box } from '#core/navigation/overlays.service';

/** Where the text of a help button opens: a little to the left of the button, with a gap below it. */
export function besideHelp({ currentTarget }: Event): Box {
  const { left, top, width, height } = (currentTarget as Element).getBoundingClientRect();
  return { left: left - 15, top: top + 14, width, height };
}
