/** Pixels per frame. */
const SPEED = 10;
/** As far outside, as a share of its height, a list scrolls by itself. */
const REACH = 0.05;

/** Scrolls a list while an entry is dragged above or below it, such as over the title. Returns what ends this. */
export function scrollFromOutside(list: HTMLElement): () => void {
  let [pointer, frame] = [0, 0];
  const scroll = (): void => {
    const { top, bottom, height } = list.getBoundingClientRect();
    const above = pointer < top - height * REACH;
    const goesOn = (above || pointer > bottom + height * REACH) && !!list.querySelector('.cdk-drop-list-dragging');
    if (goesOn) list.scrollTop += above ? -SPEED : SPEED;
    frame = goesOn ? requestAnimationFrame(scroll) : 0;
  };
  const follow = ({ clientY }: PointerEvent): void => {
    pointer = clientY;
    frame ||= requestAnimationFrame(scroll);
  };
  document.addEventListener('pointermove', follow, { passive: true });
  return () => {
    document.removeEventListener('pointermove', follow);
    cancelAnimationFrame(frame);
  };
}
