import { type ContactButtons, getTypeSelected, withAgencyFallback, withContactChoice } from './contact-buttons';

const [BROKER, AGENCY] = ['show_realtor_whatsapp', 'show_real_estate_whatsapp'];
const FALLBACK = 'show_real_estate_whatsapp_if_not_realtor';
const on = (buttons: ContactButtons): string[] => Object.entries(buttons).flatMap(([key, is]) => (is ? key : []));
const all = withAgencyFallback({ [BROKER]: true }, 'whatsapp', true);

it.each<[ContactButtons, string, string[]]>([
  [{ [AGENCY]: true }, BROKER, [BROKER]],
  [all, BROKER, [BROKER, AGENCY, FALLBACK]],
  [all, AGENCY, [AGENCY]],
  [{ ...all, show_realtor_phone: true }, 'none', ['show_realtor_phone']],
])('from %j the choice %s leaves on %j', (before, choice, expected) => {
  const after = withContactChoice(before, 'whatsapp', choice);
  expect(on(after)).toEqual(expected);
  expect(getTypeSelected(after, 'whatsapp')).toBe(choice);
});
