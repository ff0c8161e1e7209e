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
 * The one socket behind the document store and the live values. It opens with the first watch, and
 * after a break it comes back by itself and asks anew for everything that is still watched.
 */
@Injectable({ providedIn: 'root' })
export class LiveConnection {
  readonly connected = new BehaviorSubject(false);
  readonly #identity = inject(Identity);
  readonly #watches = new Map<number, { request: object; deliver: (answer: never) => void }>();
  readonly #waiting = new Map<number, Waiting>();
  /** Asked in the name of a user whom the service hasn't been told of yet. */
  readonly #held: object[] = [];
  #signedInAs?: string;
  #socket?: WebSocket;
  #nextId = 1;
  #pause = FIRST_PAUSE;

  /** Everything that the service delivers for the request, until the subscriber leaves. */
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
   * Done once the service has it. What the service hasn't answered when the connection breaks goes
   * out again; every request states a result, so doing it twice changes nothing.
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
      // They still wait, and go out with the next connection.
      this.#held.length = 0;
      if (this.connected.value) this.connected.next(false);
      setTimeout(() => this.#open(), this.#pause);
      this.#pause = Math.min(this.#pause * 2, LONGEST_PAUSE);
    };
    this.#followIdentity();
  }

  /** Says who is asking, then asks for everything again. */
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
    // Back from a tunnel or from sleep: no need to sit out the pause.
    globalThis.addEventListener('online', () => {
      this.#pause = FIRST_PAUSE;
      this.#open();
    });
  }

  /** Without a token that can't be had just now, the service would take the user for a stranger: better to come back later. */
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
