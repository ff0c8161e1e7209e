/*
 * Renders the person and lead details in TestBed and checks the text they show before, during and
 * after a contact is read. The server is replaced by the shared `answers` Subject, so each test
 * decides when a reply arrives. To trigger another read, a test replaces `answers`, announces a
 * change through ContactChanges, runs a tick so that the new Subject gets its subscriber, and only
 * then emits. A value emitted before the tick would be lost, because a Subject doesn't replay.
 */
import { Component, input, type Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, skip, Subject } from 'rxjs';
import { Registry } from '#core/navigation/registry';
import { Screen } from '#core/navigation/screen';
import { RequestError } from '#core/requests/request-error';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Device } from '#platform/device/device';
import type { Contact } from '../contact';
import { ContactsDevice } from '../contacts-device.service';
import type { ContactReply } from '../contacts-server.service';
import { ContactsService } from '../contacts.service';
import { ContactChanges } from '../list/contact-changes.service';
import { LeadDetailsComponent } from './lead-details.component';
import { PersonDetailsComponent } from './person-details.component';

/**
 * Stands in for the real timeline block. It prints the inputs it was given, so one text check
 * covers both the record and the parent type.
 */
@Component({ selector: 'some-timeline', template: `{{ parent().fullname }} {{ parentType() }}` })
class SomeTimeline {
  readonly parent = input.required<Contact>();
  readonly parentType = input('');
}

/**
 * `getContact` below looks this variable up at each call, so a newly assigned Subject serves the
 * next read while earlier subscribers keep the old one.
 */
let answers: Subject<ContactReply>;
beforeEach(() => (answers = new Subject()));

/**
 * Runs no change detection itself, so a test can look at the page before any reply. The inputs are
 * set before the first render.
 */
function open<T>(
  screen: string,
  inputs: object,
  component: Type<T | PersonDetailsComponent> = PersonDetailsComponent,
): ComponentFixture<T | PersonDetailsComponent> {
  // Must come before the first `inject`, since TestBed refuses to be configured once it has been
  // instantiated.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ContactsService, useValue: { getContact: () => answers } },
      { provide: ContactsDevice, useValue: {} },
      { provide: Device, useValue: {} },
      { provide: Screen, useValue: new Screen('page', screen, {}, () => undefined) },
    ],
  });
  const load = (): Promise<never> => Promise.resolve(SomeTimeline as never);
  // The frame finds the timeline by its registered name, so the stub has to be registered before
  // the component is created.
  TestBed.inject(Registry).register({ blocks: [{ name: 'timeline', load }] });
  const details = TestBed.createComponent(component);
  for (const [name, value] of Object.entries(inputs)) details.componentRef.setInput(name, value);
  return details;
}

/**
 * Returns an empty list when nothing matches, so comparing with a whole list also checks how many
 * elements there are.
 */
const textOf = (details: ComponentFixture<unknown>, selector: string): string[] =>
  [...(details.nativeElement as HTMLElement).querySelectorAll(selector)].map((element) => element.textContent.trim());
const ana = { db_id: '7', code: '12', type: 'person', fullname: 'Ana Prado', fields: {}, tags: ['VIP'] };

it('shows the row first, and follows the contact', async () => {
  const details = open('contacts-page', {
    code: '12',
    contact: { db_id: '7', code: '12', type: 'person', name: 'Ana' },
  });
  details.detectChanges();
  expect(textOf(details, 'h2')).toEqual(['Ana']);
  // Up to here only the row is known, which is why the heading was its `name`, 'Ana', and not the
  // `fullname` of the record.
  answers.next({ contact: ana as unknown as Contact, access_level: 'read' });
  await details.whenStable();
  expect(textOf(details, '[role=tab]')).toEqual(['activities', 'data', 'performance', 'finances']);
  // No `contactType` is given, so the parent type falls back to the kind that is shown, 'person'.
  expect(textOf(details, 'some-timeline')).toEqual(['Ana Prado person']);
  expect(
    TestBed.inject(PermissionStoreService).hasOneDefined({ permission_at: 'contact', permissions_needed: ['read'] }),
  ).toBe(true);

  // A change in another place makes the details read the person again.
  answers.complete();
  answers = new Subject();
  TestBed.inject(ContactChanges).saved({ db_id: '7', code: '12', type: 'person' });
  TestBed.tick();
  answers.next({ contact: { ...ana, fullname: 'Ana Leme' } as unknown as Contact, access_level: 'read' });
  await details.whenStable();
  expect(textOf(details, 'h2')).toEqual(['Ana Leme']);

  // When the details get a 404, lists are told that the contact is deleted.
  const heard = firstValueFrom(TestBed.inject(ContactChanges).changes.pipe(skip(1)));
  // `heard` is already subscribed here, so `skip(1)` passes over one change and the promise
  // resolves with the next.
  answers = new Subject();
  TestBed.inject(ContactChanges).saved({ db_id: '7', code: '12', type: 'person' });
  TestBed.tick();
  answers.error(new RequestError(404, 'Contact not found'));
  await details.whenStable();
  expect(textOf(details, 'details-placeholder')).toEqual([expect.stringContaining('contact_not_found')]);
  expect(await heard).toEqual({ key: 'person-12' });
});

it('shows a revision without actions', async () => {
  const details = open('PersonDetailsComponent', {
    contact: { ...ana, review_pending: true },
    contactType: 'revision',
  });
  TestBed.inject(PermissionStoreService).define({ at: 'contact', access_level: 'admin' });
  await details.whenStable();
  // On a screen of its own the given contact is the record, so nothing subscribes to the server's
  // answer.
  expect(answers.observed).toBe(false);
  expect(textOf(details, 'contact-tags li')).toEqual(['VIP']);
  // The stored level is 'admin' and `review_pending` is true, so the missing buttons and card are
  // due to the revision and not to missing rights. The way out stays.
  expect(textOf(details, 'contact-toolbar button, contact-info button, pending-card, switch-field')).toEqual([
    'arrow_back',
  ]);
});

it('shows a converted lead as a person', async () => {
  const details = open('leads-page', { code: '12', lead: { code: '12', type: 'lead' } }, LeadDetailsComponent);
  details.detectChanges();
  const lead = { ...ana, type: 'lead' } as unknown as Contact;
  answers.next({ contact: { ...lead, tags: ['lead', 'VIP'] }, access_level: 'admin' });
  await details.whenStable();
  expect(textOf(details, '[role=tab]')).toEqual(['activities', 'data']);

  answers.complete();
  answers = new Subject();
  TestBed.inject(ContactChanges).saved({ code: '12', type: 'lead' } as never);
  TestBed.tick();
  // The reply still says type 'lead'. Only the first tag differs, 'contact' in place of 'lead',
  // and that makes the page switch to the tabs of a person.
  answers.next({ contact: { ...lead, tags: ['contact', 'VIP'] }, access_level: 'admin' });
  await details.whenStable();
  expect(textOf(details, '[role=tab]')).toContain('performance');
  expect(textOf(details, 'some-timeline')).toEqual(['Ana Prado person']);
});
