let running = 0;
const warn = (event: Event): void => event.preventDefault();

/** The browser asks before it closes or reloads the window while the work is under way: what it holds would be lost. */
export async function askBeforeUnload<T>(work: Promise<T>): Promise<T> {
  if (!running++) addEventListener('beforeunload', warn);
  try {
    return await work;
  } finally {
    if (!--running) removeEventListener('beforeunload', warn);
  }
}
