import { TestBed } from '@angular/core/testing';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Device } from '#platform/device/device';
import type { Contact } from '../contact';
import { ContactReach } from './contact-reach.service';

const phone = { country_code: '+55', number: '(11) 97412-5580', type: 'cellphone', alpha2Code: 'br' };
const ana = { db_id: '7', type: 'person' } as Contact;
const reached = { contactId: '7', contactType: 'person' };

/** Everything that happens outside the service, in order. */
function start(forms: string[]): { reach: ContactReach; done: unknown[] } {
  const done: unknown[] = [];
  const navigation = {
    has: (name: string) => forms.includes(name),
    openModal: async (name: string, params: object) => done.push(name, params),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: PhoneCallService, useValue: { callTo: async (number: string) => done.push(`call ${number}`) } },
      { provide: Navigation, useValue: navigation },
      { provide: Device, useValue: { openInSystem: (address: string) => done.push(address) } },
    ],
  });
  return { reach: TestBed.inject(ContactReach), done };
}

it("reaches a contact by the device's own apps", async () => {
  const { reach, done } = start([]);
  await reach.call(phone, reached);
  await reach.whatsapp(phone, ana);
  await reach.email(['ana+casa@x.com', 'b@x.com'], { ...reached, mailRecipientType: 'Contact' });
  expect(done).toEqual([`call ${phone.number}`, 'https://wa.me/5511974125580', 'mailto:ana%2Bcasa@x.com?cc=b@x.com']);
  expect([reach.canEmail([]), reach.canEmail(['a@x.com'])]).toEqual([false, true]);
});

it('keeps what was done where there is a form for it', async () => {
  const { reach, done } = start(['CalendarItemFormComponent', 'WhatsAppSendComponent', 'SendEmailComponent']);
  await reach.call(phone, { ...reached, name: 'Ana' });
  await reach.whatsapp(phone, ana);
  await reach.email([], { ...reached, mailRecipientType: 'Lead' });
  expect(done).toEqual([
    `call ${phone.number}`,
    'CalendarItemFormComponent',
    { callEnded: true, id: '7', initialDate: expect.stringMatching(/Z$/), itemType: 1, name: 'Ana', type: 'person' },
    'WhatsAppSendComponent',
    { whatsappNumber: phone, contact: ana },
    'SendEmailComponent',
    { to: '', cc: [], subject: '', ...reached, mailRecipientType: 'Lead', newContactEmails: ['cc'] },
  ]);
  expect(reach.canEmail([])).toBe(true);
});
