let running = 0;
const warn = (event: Event): void => event.preventDefault();

/** While `work` runs, the browser asks before it closes or reloads the window, which would lose unsent data. */
export async function askBeforeUnload<T>(work: Promise<T>): Promise<T> {
  if (!running++) addEventListener('beforeunload', warn);
  try {
    return await work;
  } finally {
    if (!--running) removeEventListener('beforeunload', warn);
  }
}
