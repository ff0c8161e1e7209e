/*
 * Checks which forms ContactReach opens and with what parameters. Both services it depends on are
 * replaced by fakes that write to one shared log, so a single comparison covers the contents and
 * the order of the calls.
 */
import { TestBed } from '@angular/core/testing';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { Navigation } from '#core/navigation/navigation.service';
import type { Contact } from '../contact';
import { ContactReach } from './contact-reach.service';

const phone = { country_code: '+55', number: '(11) 97412-5580', type: 'cellphone', alpha2Code: 'br' };
const ana = { db_id: '7', type: 'person' } as Contact;
const reached = { contactId: '7', contactType: 'person' };

/** `done` logs every call to other services, in order. */
function start(): { reach: ContactReach; done: unknown[] } {
  const done: unknown[] = [];
  const navigation = {
    // Adds two entries per modal, the name and then the parameters. The size, its third argument,
    // isn't logged.
    openModal: async (name: string, params: object) => done.push(name, params),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: PhoneCallService, useValue: { callTo: async (number: string) => done.push(`call ${number}`) } },
      { provide: Navigation, useValue: navigation },
    ],
  });
  return { reach: TestBed.inject(ContactReach), done };
}

it('opens the forms that save an activity', async () => {
  const { reach, done } = start();
  await reach.call(phone, { ...reached, name: 'Ana' });
  await reach.whatsapp(phone, ana);
  await reach.email([], { ...reached, mailRecipientType: 'Lead' });
  // The call comes before its form because `call` waits for it. The empty address list turns into
  // `to: ''` and `cc: []`, and the time ends in Z as `toISOString` writes UTC.
  expect(done).toEqual([
    `call ${phone.number}`,
    'CalendarItemFormComponent',
    { callEnded: true, id: '7', initialDate: expect.stringMatching(/Z$/), itemType: 1, name: 'Ana', type: 'person' },
    'WhatsAppSendComponent',
    { whatsappNumber: phone, contact: ana },
    'SendEmailComponent',
    { to: '', cc: [], subject: '', ...reached, mailRecipientType: 'Lead', newContactEmails: ['cc'] },
  ]);
});
