import { canvasFor } from './draw-picture';

/** What the rear camera sees; rejects where there is none, or the person doesn't allow it. */
export async function startCamera(): Promise<MediaStream> {
  return navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment', width: { ideal: 1920 } } });
}

export function stopCamera(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

/** What a preview shows at this moment; rejects before its first picture. */
export async function stillOf(view: HTMLVideoElement): Promise<Blob> {
  const [canvas, context] = canvasFor(view.videoWidth, view.videoHeight, 'image/jpeg');
  context.drawImage(view, 0, 0);
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 1 });
}
