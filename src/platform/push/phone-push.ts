/*
 * Turns the callbacks of the phone's push plugin into the promises and streams of `Push`. `start`
 * opens a channel whose events feed `messages` and `replies`, and `stop` unregisters it.
 */
import { Subject } from 'rxjs';
import { Push, type PushPayload } from './push';

interface PluginMessage {
  additionalData: PushPayload;
}

interface PushChannel {
  on(event: 'registration', hear: (registration: { registrationId: string }) => void): void;
  on(event: 'notification' | 'reply', hear: (message: PluginMessage) => void): void;
  on(event: 'error', hear: (error: Error) => void): void;
  unregister(done: () => void, failed: (error: unknown) => void): void;
}

/** The push plugin of the installed phone app. */
export interface PushPlugin {
  init(options: object): PushChannel;
  hasPermission(answer: (permission: { isEnabled: boolean }) => void): void;
}

export class PhonePush extends Push {
  override readonly messages = new Subject<PushPayload>();
  override readonly replies = new Subject<PushPayload>();
  readonly #plugin: PushPlugin;
  #channel?: PushChannel;

  constructor(plugin: PushPlugin) {
    super();
    this.#plugin = plugin;
  }

  override async start(options: object): Promise<string | undefined> {
    const channel = (this.#channel = this.#plugin.init(options));
    // Settles once, with whichever comes first: an id, or undefined after an error. Later events
    // don't change it.
    const token = new Promise<string | undefined>((registered) => {
      channel.on('registration', ({ registrationId }) => registered(registrationId));
      channel.on('error', () => registered(undefined));
    });
    // `open_page` comes after the spread, so it overrides a value in the message. A missing
    // `foreground` counts as a tap and gives true.
    channel.on('notification', ({ additionalData }) =>
      this.messages.next({ ...additionalData, open_page: !additionalData.foreground }),
    );
    channel.on('reply', ({ additionalData }) => this.replies.next(additionalData));
    const { isEnabled } = await new Promise<{ isEnabled: boolean }>((answer) => this.#plugin.hasPermission(answer));
    // Without permission it returns at once, since the registration might never be answered.
    return isEnabled ? token : undefined;
  }

  override async stop(): Promise<void> {
    const channel = this.#channel;
    // Cleared before the wait, so that a second `stop` finds no channel and doesn't unregister
    // twice.
    this.#channel = undefined;
    if (channel) await new Promise<void>((done, failed) => channel.unregister(done, failed));
  }
}
