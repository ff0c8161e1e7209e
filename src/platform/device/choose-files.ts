export interface ChooseOptions {
  /** Kinds such as "image/*"; everything without them. */
  accept?: string;
  multiple?: boolean;
  /** Asks phones for the camera at once. */
  capture?: boolean;
}

/** Opens the browser's file chooser; an empty list when the person backs out. Only a tap or key may lead here. */
export function chooseFiles({ accept = '', multiple = false, capture = false }: ChooseOptions = {}): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple });
  if (capture) input.setAttribute('capture', 'environment');
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}
