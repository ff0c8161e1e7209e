import { NEVER, Observable } from 'rxjs';
import { settings } from '../settings';
import { Push, type PushPayload } from './push';

/** Push in browsers. The service worker shows the messages and sends tapped ones to the page. */
export class WebPush extends Push {
  override readonly replies = NEVER;

  override readonly messages = new Observable<PushPayload>((subscriber) => {
    const worker = navigator.serviceWorker as ServiceWorkerContainer | undefined;
    if (!worker) return undefined;
    const hear = ({ data }: MessageEvent<PushPayload | null>): void => {
      if (data?.open_page) subscriber.next(data);
    };
    worker.addEventListener('message', hear);
    // The tap may have opened this window before it could listen: ask the worker for the message.
    void worker.ready.then(({ active }) => active?.postMessage({ push: 'listening' }));
    return () => worker.removeEventListener('message', hear);
  });

  override async start(): Promise<string | undefined> {
    if (!settings.webPushVapidKey || !('PushManager' in window) || !(await askPerson())) return undefined;
    const { pushManager } = await navigator.serviceWorker.ready;
    const subscription = await pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: settings.webPushVapidKey,
    });
    return JSON.stringify(subscription);
  }

  override async stop(): Promise<void> {
    const registration = await (navigator.serviceWorker as ServiceWorkerContainer | undefined)?.getRegistration();
    await (await registration?.pushManager?.getSubscription())?.unsubscribe();
  }
}

async function askPerson(): Promise<boolean> {
  // Browsers show the permission prompt only after a click.
  if (Notification.permission === 'default')
    await new Promise((clicked) => addEventListener('click', clicked, { once: true }));
  return (await Notification.requestPermission()) === 'granted';
}
