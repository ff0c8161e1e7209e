/*
 * Tests the order in which `LiveConnection` signs in and sends requests, and its retry without a
 * token. `Socket` replaces the global `WebSocket`, and fake timers decide when it opens and when a
 * reconnect is due. `Socket.all` isn't emptied between tests, so the first test counts from the
 * start of the list and the second takes the last entry.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { Identity } from '../identity/identity';
import { LiveConnection } from './live-connection';

/** A socket that opens at once and keeps what is sent. */
class Socket {
  /**
   * `LiveConnection` compares `readyState` with `WebSocket.OPEN`, which is this field once the
   * class is stubbed in.
   */
  static readonly OPEN = 1;
  static readonly all: Socket[] = [];
  readonly sent: unknown[] = [];
  readyState = Socket.OPEN;
  onopen?: () => void;
  onclose?: () => void;

  constructor() {
    Socket.all.push(this);
    // Waits for a timer, because `onopen` is assigned only after the constructor returns.
    setTimeout(() => this.onopen?.());
  }

  send(text: string): void {
    this.sent.push(JSON.parse(text));
  }

  close(): void {
    this.readyState = 3;
    this.onclose?.();
  }
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('closes and retries later when there is no token, and never sends requests without a sign-in', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Socket);
  const user = { uid: 'ana', email: '' };
  const idToken = vi.fn().mockRejectedValueOnce(new Error('no-connection')).mockResolvedValue('token');
  TestBed.configureTestingModule({
    providers: [{ provide: Identity, useValue: { authState: new BehaviorSubject(user), currentUser: user, idToken } }],
  });
  const watching = TestBed.inject(LiveConnection).watch({ do: 'watch-value', path: 'a' }).subscribe();
  await vi.advanceTimersByTimeAsync(10);
  expect(Socket.all.map(({ sent }) => sent)).toEqual([[]]);
  // The first socket closed within the first 10 ms and the first pause is 500 ms, so the second
  // socket is open by now.
  await vi.advanceTimersByTimeAsync(600);
  expect(Socket.all[1]!.sent).toMatchObject([
    { do: 'sign-in', token: 'token' },
    { do: 'watch-value', path: 'a' },
  ]);
  watching.unsubscribe();
});

it('signs a new user in before it sends their requests', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Socket);
  const authState = new BehaviorSubject<object | null>(null);
  const identity = { authState, currentUser: authState.value, idToken: () => Promise.resolve('token') };
  TestBed.configureTestingModule({ providers: [{ provide: Identity, useValue: identity }] });
  const connection = TestBed.inject(LiveConnection);
  connection.watch({ do: 'watch-value', path: 'a' }).subscribe();
  await vi.advanceTimersByTimeAsync(10);
  // `currentUser` is set before the event goes out, because the sign-in reads it from there and
  // ignores the emitted value.
  authState.next((identity.currentUser = { uid: 'ana' }));
  void connection.ask({ do: 'update-value' });
  await vi.advanceTimersByTimeAsync(10);
  // Skips the sign-in with a null token and the watch, both sent before the user arrived.
  expect(Socket.all.at(-1)!.sent.slice(2)).toMatchObject([{ do: 'sign-in', token: 'token' }, { do: 'update-value' }]);
});
