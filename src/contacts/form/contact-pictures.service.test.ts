/*
 * Checks when a picture found by e-mail address may enter the contact's record. Each test builds
 * the service with stubs and a real signal form around a plain record signal, starts a search and
 * then reads the picture back from that signal. The stubs read `answer` and `profile` only when
 * they are called, so a test can decide what a search returns and when.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { of, Subject, throwError } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { IntegrationsService } from '#integrations/integrations.service';
import { ContactsService } from '../contacts.service';
import { ContactPictures } from './contact-pictures.service';
import type { ContactForm } from './contact-rules';
import { newContact } from './new-contact';

describe('the picture of an e-mail address', () => {
  let answer: Subject<string | null>;
  let profile = of({ profile_image_url: 'of-a-user' });
  // Shared by all tests and refuses by default, so a replacement needs an explicit yes.
  const confirm = vi.fn(() => Promise.resolve(false));

  function open(profile_image_url: string | null = null): {
    pictures: ContactPictures;
    contact: ContactForm;
    shown: () => unknown;
  } {
    // A subject stays silent until a test calls `next`, which leaves time to change the form
    // during a search.
    answer = new Subject();
    TestBed.configureTestingModule({
      providers: [
        ContactPictures,
        { provide: ContactsService, useValue: { getProfilePicture: () => answer } },
        { provide: CurrentUserService, useValue: { getProfileByEmail: () => profile } },
        {
          provide: IntegrationsService,
          useValue: { getIntegrations: () => of({ profile_picture: { active: true } }) },
        },
        { provide: Navigation, useValue: {} },
        { provide: Dialogs, useValue: { confirm } },
      ],
    });
    const record = signal({ ...newContact('person'), profile_image_url });
    const contact = TestBed.runInInjectionContext(() => form(record));
    return { pictures: TestBed.inject(ContactPictures), contact, shown: () => record().profile_image_url };
  }

  it('is used when it arrives, unless the user has chosen another', async () => {
    const { pictures, contact, shown } = open();
    const found = pictures.getProfilePicture('ana@kavori.local', contact);
    // The service runs up to its first wait before it returns the promise, so the flag is already
    // set and the search already listens to the subject.
    expect(pictures.showLoading()).toBe(true);
    answer.next('found');
    await found;
    expect([shown(), pictures.showLoading()]).toEqual(['found', false]);

    const late = pictures.getProfilePicture('ana@kavori.local', contact);
    // The picture is now neither the one at the start of the search nor one that a search has set,
    // so "late" must be dropped.
    contact.profile_image_url().value.set('chosen');
    answer.next('late');
    await late;
    expect(shown()).toBe('chosen');
  });

  it.each([
    [true, 'of-a-user'],
    [false, 'known'],
  ])('replaces another one only when the person agrees: %s', async (agrees, picture) => {
    const { pictures, contact, shown } = open('known');
    // Forgets the calls of the previous case, otherwise the count below would be 2 in the second
    // one.
    confirm.mockClear().mockResolvedValueOnce(agrees);
    await pictures.getPhotoProfile('ana@kavori.local', contact);
    expect(shown()).toBe(picture);
    expect(confirm).toHaveBeenCalledOnce();
  });

  it('changes nothing if no user has the address', async () => {
    // Nothing resets this variable, so tests that need a user must run before this one.
    profile = throwError(() => new Error('user_not_found'));
    const { pictures, contact, shown } = open();
    await pictures.getPhotoProfile('ana@kavori.local', contact);
    expect(shown()).toBeNull();
  });
});
