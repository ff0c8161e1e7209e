/*
 * Runs the registration, the router and the phone's push adapter together, and fakes only what
 * surrounds them: the plugin, the session, navigation, the change of agency and the requests. The
 * fakes write what happens into two lists. A test sends events as the plugin would, waits until
 * the promises have settled and compares a list, including its order.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { AgencySwitch } from '#core/user/agency-switch.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { Identity } from '#platform/identity/identity';
import { DevicePush } from '#platform/push/device-push';
import { PhonePush, type PushPlugin } from '#platform/push/phone-push';
import { PushNotificationService } from './push-notification.service';
import { type ChatReply, PushRegistration } from './push-registration.service';

/**
 * "left" is inactive, so a message for it must not change the agency.
 */
const profile = {
  database: 'a',
  databases_config: [
    { database: 'a', active: true },
    { database: 'b', active: true },
    { database: 'left', active: false },
  ],
};

/** A phone whose plugin answers at once. The user works in agency "a" and can change to "b". */
function start({ dialogsClose = true, pageCloses = true } = {}): {
  /**
   * Throws if nothing listens to the event yet, so start the registration first.
   */
  send: (event: string, data: object) => void;
  /**
   * Requests and the plugin write to the same list, which shows that the token is revoked before
   * the device is unregistered.
   */
  sent: string[];
  /**
   * Holds both "enters b" and the opened pages, to show that the agency changes before the page
   * opens.
   */
  opened: unknown[];
  registration: PushRegistration;
  signOut: () => void;
} {
  // Keeps one listener per event; a later one replaces it.
  const events = new Map<string, (data: never) => void>();
  const sent: string[] = [];
  const opened: unknown[] = [];
  const plugin: PushPlugin = {
    init: () => ({
      on: (event: string, hear: (data: never) => void) => void events.set(event, hear),
      unregister: (done) => {
        sent.push('unregistered');
        done();
      },
    }),
    hasPermission: (answer) => answer({ isEnabled: true }),
  };
  const enter = async (database: string): Promise<boolean> => {
    if (database === 'b') opened.push('enters b');
    return database === 'b';
  };
  // Replays the signed-in user to each new subscriber. `currentUser` below is fixed and stays
  // "ana" even after sign-out, so a token that arrives after the second start is still saved.
  const identity = new BehaviorSubject<object | null>({ uid: 'ana' });
  // Resolves at once, whereas the real `push` waits until the page closes.
  const open =
    (way: string) =>
    async (name: string, params: object): Promise<void> =>
      void opened.push([way, name, params]);
  TestBed.configureTestingModule({
    providers: [
      { provide: DevicePush, useValue: new PhonePush(plugin) },
      { provide: Identity, useValue: { authState: identity, currentUser: { uid: 'ana' } } },
      {
        provide: Navigation,
        useValue: {
          makeRoom: async () => dialogsClose,
          // The router asks this only before a change of agency.
          mayLeave: async () => pageCloses,
          setRoot: open('root'),
          push: open('push'),
          openModal: open('modal'),
        },
      },
      { provide: CurrentUserService, useValue: { user: () => ({ uid: 'ana', profile }) } },
      { provide: AgencySwitch, useValue: { enter } },
      {
        provide: PushNotificationService,
        useValue: {
          getOptions: () => ({}),
          // Recorded when the method is called, not when its result is subscribed to.
          saveToken: (token: string) => of(sent.push(`save ${token}`)),
          revokeToken: (token: string) => of(sent.push(`revoke ${token}`)),
        },
      },
    ],
  });
  return {
    send: (event, data) => events.get(event)!(data as never),
    sent,
    opened,
    registration: TestBed.inject(PushRegistration),
    // A null user is what makes the registration stop the device's pushes.
    signOut: () => identity.next(null),
  };
}

/**
 * A timer fires only after the queued promise callbacks, so chains that wait for nothing else are
 * finished by then.
 */
const settled = (): Promise<void> => new Promise((done) => setTimeout(done));

it('registers a device once per sign-in and unregisters it at sign-out', async () => {
  const { registration, send, sent, signOut } = start();
  const leaveAgency = registration.start({ uid: 'ana' });
  send('registration', { registrationId: 't' });
  await settled();
  // Without signing out, leaving revokes nothing. The next start has the same uid, so the list
  // still holds a single "save t".
  leaveAgency(false);
  const leave = registration.start({ uid: 'ana' });
  await settled();
  expect(sent).toEqual(['save t']);
  // Leaving comes before the session ends, the order that a real sign-out needs for its request.
  leave(true);
  signOut();
  await settled();
  expect(sent).toEqual(['save t', 'revoke t', 'unregistered']);
  // The sign-out has cleared the remembered uid, so the same user registers again and the new
  // token is saved.
  registration.start({ uid: 'ana' });
  send('registration', { registrationId: 'u' });
  await settled();
  expect(sent.at(-1)).toBe('save u');
});

// Each row has a message and the exact list of what it opens. Home appears without parameters,
// hence undefined. In the row for "left", `toEqual` treats an undefined code like a missing one,
// so `{}` matches.
it.each<[name: string, message: object, opened: unknown[]]>([
  ['opens nothing while the app is in front', { foreground: true, url_client: 'leads-page', code: 4 }, []],
  ['opens a tapped message', { url_client: 'leads-page', code: 4 }, [['root', 'leads-page', { code: 4 }]]],
  [
    'enters its agency first',
    { database: 'b', url_client: 'leads-page', code: 4 },
    ['enters b', ['root', 'leads-page', { code: 4 }]],
  ],
  [
    'replaces the pages of the old agency',
    { database: 'b', url_client: 'chats', user_from: 'caio', room_id: 'r' },
    ['enters b', ['root', 'home', undefined], ['push', 'chats', { userId: 'caio', roomId: 'r' }]],
  ],
  [
    'stays in the current agency if the user has no access to that of the message',
    { database: 'left', url_client: 'leads-page' },
    [['root', 'leads-page', {}]],
  ],
  [
    'shows the notifications if the page is unknown',
    { url_client: 'unheard-of' },
    [
      ['root', 'home', undefined],
      ['modal', 'NotificationsComponent', {}],
    ],
  ],
])('%s', async (_, message, expected) => {
  const { registration, send, opened } = start();
  registration.start({ uid: 'ana' });
  send('notification', { additionalData: message });
  await settled();
  expect(opened).toEqual(expected);
});

// The second row needs database "b", because a page is asked whether it may close only when the
// agency changes. Nor may "enters b" be in the list.
it.each([
  ['a dialog keeps its text', { dialogsClose: false }, { url_client: 'leads-page' }],
  ['the page keeps its text', { pageCloses: false }, { url_client: 'leads-page', database: 'b' }],
])('opens nothing if %s', async (_, answers, message) => {
  const { registration, send, opened } = start(answers);
  registration.start({ uid: 'ana' });
  send('notification', { additionalData: message });
  await settled();
  expect(opened).toEqual([]);
});

// The reply arrives synchronously, so nothing is awaited. `toMatchObject` ignores the date, which
// the expected message leaves out.
it('turns a reply to a notification into a chat message', () => {
  const { registration, send } = start();
  const heard: ChatReply[] = [];
  registration.replies.subscribe((reply) => heard.push(reply));
  registration.start({ uid: 'ana' });
  send('reply', { additionalData: { user_from: 'caio', room_id: 'r', inlineReply: 'Já vou' } });
  expect(heard).toMatchObject([
    {
      roomId: 'r',
      userTo: 'caio',
      message: { userFrom: 'caio', content: 'Já vou', seen: false, status: 'sended', type: 'text' },
    },
  ]);
});
