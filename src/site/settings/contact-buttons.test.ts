/*
 * Checks that choosing a number sets the switches which depend on each other, and that merging
 * saved edits keeps a colleague's changes to other switches.
 */
import { type ContactButtons, getTypeSelected, withAgencyFallback, withContactChoice } from './contact-buttons';
import { siteEdits, siteOptionsOf, withSiteEdits } from './site-options';

const [BROKER, AGENCY] = ['show_realtor_whatsapp', 'show_real_estate_whatsapp'];
const FALLBACK = 'show_real_estate_whatsapp_if_not_realtor';
/**
 * Lists the names of the switches that are on, in insertion order, which the first test relies on.
 */
const on = (buttons: ContactButtons): string[] => Object.entries(buttons).flatMap(([key, is]) => (is ? key : []));
/**
 * The broker's number with the fallback: all three WhatsApp switches are on.
 */
const all = withAgencyFallback({ [BROKER]: true }, 'whatsapp', true);

it.each<[ContactButtons, string, string[]]>([
  [{ [AGENCY]: true }, BROKER, [BROKER]],
  [all, BROKER, [BROKER, AGENCY, FALLBACK]],
  [all, AGENCY, [AGENCY]],
  [{ ...all, show_realtor_phone: true }, 'none', ['show_realtor_phone']],
])('changes %j with the choice %s to %j', (before, choice, expected) => {
  const after = withContactChoice(before, 'whatsapp', choice);
  expect(on(after)).toEqual(expected);
  // The choice must be readable again from the switches, even when the fallback turns on the
  // agency's too.
  expect(getTypeSelected(after, 'whatsapp')).toBe(choice);
});

it('saves only the edited choice, with all its switches', () => {
  const options = (contact_buttons: ContactButtons, more = {}): ReturnType<typeof siteOptionsOf> =>
    siteOptionsOf({ contact_buttons, form_email: 'a@b.com', ...more });
  const edited = options(withContactChoice(all, 'whatsapp', AGENCY), { form_email: '' });
  // Stands for a colleague's later state: no WhatsApp number, but the phone switch on.
  const now = options(
    { ...withContactChoice(all, 'whatsapp', 'none'), show_realtor_phone: true },
    { meta_title: 'Casas' },
  );
  const saved = withSiteEdits(now, siteEdits(edited, options(all)));
  expect(on(saved.contact_buttons).sort()).toEqual([AGENCY, 'show_realtor_phone']);
  expect(saved).toMatchObject({ form_email: '', meta_title: 'Casas' });
});
