import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, Observable } from 'rxjs';
import { withFileHost, withoutFileHost } from '../files/file-addresses';
import { Identity } from '../identity/identity';
import { settings } from '../settings';

interface Answer {
  id: number;
  done?: true;
  error?: string;
}

interface Waiting {
  request: object;
  resolve: () => void;
  reject: (error: Error) => void;
}

const FIRST_PAUSE = 500;
const LONGEST_PAUSE = 15_000;

/**
 * The WebSocket that the document store and the live values share. It opens with the first request. After a break it
 * reconnects and repeats all watches and unanswered requests.
 */
@Injectable({ providedIn: 'root' })
export class LiveConnection {
  readonly connected = new BehaviorSubject(false);
  readonly #identity = inject(Identity);
  readonly #watches = new Map<number, { request: object; deliver: (answer: never) => void }>();
  readonly #waiting = new Map<number, Waiting>();
  /** Requests of a user who has signed in, but whose token hasn't been sent yet. */
  readonly #held: object[] = [];
  #signedInAs?: string;
  #socket?: WebSocket;
  #nextId = 1;
  #pause = FIRST_PAUSE;

  /** Emits every answer to the request until the subscriber leaves. */
  watch<T>(request: object): Observable<T> {
    return new Observable<T>((subscriber) => {
      const id = this.#nextId++;
      this.#watches.set(id, { request: { ...request, id }, deliver: (answer) => subscriber.next(answer) });
      this.#open();
      if (this.connected.value) this.#send({ ...request, id });
      return () => {
        this.#watches.delete(id);
        if (this.connected.value) this.#send({ id: this.#nextId++, do: 'stop', of: id });
      };
    });
  }

  /**
   * Resolves when the service has confirmed the request. Unanswered requests are sent again after a break. That is
   * safe: each states a result, so that doing it twice changes nothing.
   */
  ask(request: object): Promise<void> {
    return new Promise((resolve, reject) => {
      const id = this.#nextId++;
      this.#waiting.set(id, { request: { ...request, id }, resolve, reject });
      this.#open();
      if (!this.connected.value) return;
      const { currentUser } = this.#identity;
      if (currentUser && currentUser.uid !== this.#signedInAs) this.#held.push({ ...request, id });
      else this.#send({ ...request, id });
    });
  }

  #open(): void {
    if (this.#socket) return;
    const socket = (this.#socket = new WebSocket(settings.liveUrl));
    socket.onopen = () => void this.#start(socket);
    socket.onmessage = (event) => this.#receive(JSON.parse(withFileHost(String(event.data))) as Answer);
    socket.onclose = () => {
      this.#socket = undefined;
      // They are in `#waiting` too, and the next connection sends them.
      this.#held.length = 0;
      if (this.connected.value) this.connected.next(false);
      setTimeout(() => this.#open(), this.#pause);
      this.#pause = Math.min(this.#pause * 2, LONGEST_PAUSE);
    };
    this.#followIdentity();
  }

  /** Signs in, then sends all watches and unanswered requests. */
  async #start(socket: WebSocket): Promise<void> {
    if (!(await this.#signIn(socket))) return;
    this.#pause = FIRST_PAUSE;
    for (const { request } of this.#watches.values()) this.#send(request);
    for (const { request } of this.#waiting.values()) this.#send(request);
    this.connected.next(true);
  }

  #following = false;
  #followIdentity(): void {
    if (this.#following) return;
    this.#following = true;
    let first = true;
    this.#identity.authState.subscribe(() => {
      if (!first && this.#socket && this.connected.value) void this.#signIn(this.#socket);
      first = false;
    });
    // The device is online again: reconnect without waiting for the pause to end.
    globalThis.addEventListener('online', () => {
      this.#pause = FIRST_PAUSE;
      this.#open();
    });
  }

  /**
   * Sends the user's token. When there is a user but no token, closes the socket and retries later: the service would
   * take them for signed out.
   */
  async #signIn(socket: WebSocket): Promise<boolean> {
    const { currentUser } = this.#identity;
    try {
      const token = currentUser && (await this.#identity.idToken());
      if (socket !== this.#socket || socket.readyState !== WebSocket.OPEN) return false;
      this.#send({ id: 0, do: 'sign-in', token });
      this.#signedInAs = currentUser?.uid;
      for (const request of this.#held.splice(0)) this.#send(request);
      return true;
    } catch {
      socket.close();
      return false;
    }
  }

  #receive(answer: Answer): void {
    const waiting = this.#waiting.get(answer.id);
    if (waiting && (answer.done || answer.error)) {
      this.#waiting.delete(answer.id);
      if (answer.error) waiting.reject(new Error(answer.error));
      else waiting.resolve();
    } else if (!answer.done && !answer.error) {
      this.#watches.get(answer.id)?.deliver(answer as never);
    }
  }

  #send(message: object): void {
    if (this.#socket?.readyState === WebSocket.OPEN) this.#socket.send(withoutFileHost(JSON.stringify(message)));
  }
}
