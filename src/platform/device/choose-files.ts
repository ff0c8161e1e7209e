export interface ChooseOptions {
  /** MIME types such as "image/*"; empty accepts every file. */
  accept?: string;
  multiple?: boolean;
  /** Opens the camera of a phone instead of the file chooser. */
  capture?: boolean;
}

/**
 * Opens the browser's file chooser; resolves with an empty list when the user cancels. Browsers allow it only right
 * after a tap or key press.
 */
export function chooseFiles({ accept = '', multiple = false, capture = false }: ChooseOptions = {}): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple, hidden: true });
  if (capture) input.setAttribute('capture', 'environment');
  // Safari may drop an input outside the page, and its files, while the chooser is open.
  document.body.append(input);
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  }).finally(() => input.remove());
}
