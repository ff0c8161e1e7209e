import { canvasFor } from './draw-picture';

/** Streams the rear camera. Rejects where there is no camera, or the user doesn't allow it. */
export async function startCamera(): Promise<MediaStream> {
  return navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment', width: { ideal: 1920 } } });
}

export function stopCamera(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

/** The current picture of the preview; rejects before the first one arrives. */
export async function stillOf(view: HTMLVideoElement): Promise<Blob> {
  const [canvas, context] = canvasFor(view.videoWidth, view.videoHeight, 'image/jpeg');
  context.drawImage(view, 0, 0);
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 1 });
}
