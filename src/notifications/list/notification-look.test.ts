import type { Notification } from '../notification';
import { buttonOf, concernsPerson, lookOf } from './notification-look';

it.each<[type: string, calendarType: string | undefined, icon: string, label: string, button?: string]>([
  ['reminder', 'call', 'notifications_active', 'reminder_call'],
  ['reminder_tomorrow', 'visit', 'notifications_active', 'reminder_tomorrow_visit'],
  ['reminder_tomorrow', undefined, 'notifications_active', 'reminder'],
  ['visit', 'visit', 'home', 'scheduled_visit', 'conclude_btn'],
  ['end_vacation_rental_shortly', undefined, 'notifications_active', 'end_vacation_rental_shortly'],
  ['temp_access', undefined, 'settings_remote', 'temp_access', 'revoke_btn'],
  ['sync_person', undefined, 'sync_problem', 'sync_error', 'edit'],
  ['something_new', undefined, 'sync_problem', 'sync_error'],
  ['constructor', undefined, 'sync_problem', 'sync_error'],
])('%s (%s)', (type, calendar_type, icon, label, button) => {
  const link = calendar_type ? { calendar_type } : {};
  expect(lookOf({ type, link })).toMatchObject({ icon, label });
  expect(buttonOf({ type })?.text).toBe(button);
  expect(buttonOf({ type, done: true })).toBeUndefined();
});

it('shows a picture only for notifications about a person', () => {
  const visit: Notification = {
    db_id: 1,
    type: 'visit',
    title: '',
    description: 'Ana',
    date: '',
    read: false,
    link: {},
  };
  expect(concernsPerson(visit)).toBe(true);
  expect(concernsPerson({ ...visit, link: undefined } as never)).toBe(false);
  for (const type of ['system', 'reserve_expired', 'start_vacation_rental'])
    expect(concernsPerson({ ...visit, type })).toBe(false);
});
