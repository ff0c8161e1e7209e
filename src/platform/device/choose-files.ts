export interface ChooseOptions {
  /** Kinds such as "image/*"; everything without them. */
  accept?: string;
  multiple?: boolean;
  /** Asks phones for the camera at once. */
  capture?: boolean;
}

/** Opens the browser's file chooser; an empty list when the person backs out. Only a tap or key may lead here. */
export function chooseFiles({ accept = '', multiple = false, capture = false }: ChooseOptions = {}): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple, hidden: true });
  if (capture) input.setAttribute('capture', 'environment');
  // Safari may clear away an input that stands in no page while its chooser is open, and the files with it.
  document.body.append(input);
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  }).finally(() => input.remove());
}
