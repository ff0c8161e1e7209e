/*
 * Checks two choices of the service against stubbed platform providers: which profile wins when
 * several share an address, and whether the stored copy may stand in until the live records
 * arrive.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, NEVER, of } from 'rxjs';
import { DocumentStore } from '#platform/documents/document-store';
import { FileStore } from '#platform/files/file-store';
import { Identity } from '#platform/identity/identity';
import { LiveValues } from '#platform/live-values/live-values';
import { CurrentUserService } from './current-user.service';

/**
 * Spread into a profile, each gives it one account. The test for a working user reads only
 * `active` of an account.
 */
const [active, inactive] = [true, false].map((active) => ({ databases_config: [{ active }] }));

it.each<[what: string, profiles: object[], found: string]>([
  [
    'a former user before the present one',
    [
      { uid: 'a', ...inactive },
      { uid: 'b', ...active },
    ],
    'b',
  ],
  [
    'an invited user before the present one',
    [
      { uid: 'a', ...active, status: 'pending' },
      { uid: 'b', ...active },
    ],
    'b',
  ],
  ['only a former user', [{ uid: 'a', ...inactive }], 'a'],
  ['a colleague without accounts', [{ uid: 'a' }], 'a'],
])('finds a user by address: %s', async (_, profiles, found) => {
  TestBed.configureTestingModule({
    providers: [
      ...[FileStore, LiveValues].map((provide) => ({ provide, useValue: {} })),
      { provide: Identity, useValue: { authState: of(null) } },
      { provide: DocumentStore, useValue: { query: () => of(profiles.map((data) => ({ data }))) } },
    ],
  });
  // The stubbed query ignores its filter and returns the case's profiles in order, so the address
  // doesn't affect the result.
  const { uid } = await firstValueFrom(TestBed.inject(CurrentUserService).getProfileByEmail('lia@casa.com'));
  expect(uid).toBe(found);
});

it('begins with the copy on the device, unless the user was inactive then', () => {
  const copy = (account: object): string => JSON.stringify({ uid: 'lia', profile: { uid: 'lia', ...account } });
  const begin = (account: object): string | undefined => {
    // Store the copy before injecting the service: its constructor reads it while subscribing.
    localStorage.setItem('current_user', copy(account));
    // Without the reset, the second run would get the first run's service instance.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        ...[FileStore, LiveValues].map((provide) => ({ provide, useValue: {} })),
        { provide: Identity, useValue: { authState: of({ uid: 'lia' }) } },
        { provide: DocumentStore, useValue: { document: () => NEVER } },
      ],
    });
    // `document` never emits, so a uid here can only come from the copy, delivered synchronously
    // during construction.
    return TestBed.inject(CurrentUserService).user()?.uid;
  };
  expect([active, inactive].map((account) => begin(account!))).toEqual(['lia', undefined]);
});
