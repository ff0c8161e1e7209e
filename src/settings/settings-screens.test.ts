/*
 * Checks the rules behind the settings screens by calling plain functions, without rendering a
 * component or sending a request. Tables of cases pair an input with its expected result, and the
 * longer tests feed the result of one function into the next, as a screen does between reading and
 * saving. The only shared values are constants that the cases for online rentals build on.
 */
import { editedGroups } from '#core/utils/edited-over';
import { fillDigitalParameters } from '#core/agency/fill-parameters';
import { settingsEntries } from './administrator/settings-entries';
import { agencyToEdit, agencyToSave } from './agency/agency-data';
import {
  billingDayOptions,
  billingDaysInfo,
  checkedDays,
  daysToStore,
  LAST_DAY,
  withBillingDay,
} from './digital/billing-days';
import { digitalFault } from './digital/digital-rules';
import { joinNames } from './inputs/checks-field.component';

it('offers an agency without properties four cards and eight items', () => {
  const { cardList, itemList } = settingsEntries('saas');
  expect(cardList.map(({ title }) => title)).toEqual([
    'users_and_teams',
    'company',
    'transfer_title',
    'signature_and_contracts',
  ]);
  expect(itemList).toHaveLength(8);
});

// The translating function passed here puts keys in angle brackets, which shows the parts that get
// translated. Four entries with the last day among them are cut to three and dots, whereas four
// plain days appear in full.
it.each([
  [['all'], '<all>'],
  [['1', '15', LAST_DAY], `1,15,  <${LAST_DAY}>`],
  [['5', '10', '15', LAST_DAY], '5,10,15...'],
  [['5', '10', '15', '20'], '5,10,15,20'],
])('summarizes the billing days %j', (days, text) => expect(billingDaysInfo(days, (key) => `<${key}>`)).toBe(text));

it('ticks "all" if all days are ticked, and the other way round', () => {
  // Starting from 'all', unticking 7 must take off 'all' as well, since the days are no longer
  // complete. Ticking 7 again completes them, and only 'all' is stored.
  const butSeven = withBillingDay(checkedDays(['all']), '7', false);
  expect(butSeven).toEqual(billingDayOptions.filter((day) => day !== 'all' && day !== '7'));
  expect(daysToStore(withBillingDay(butSeven, '7', true))).toEqual(['all']);
  // Unticking 'all' clears the single days too, even when they weren't complete.
  expect(withBillingDay(butSeven, 'all', false)).toEqual([]);
});

const user_default = { db_id: 'a', fullname: 'Ana' };
const agreement = { text_template_key: 'k', title: 'T' };
/**
 * Satisfies the first three checks, so that cases built on it reach the one for the text about the
 * keys.
 */
const agreed = { user_default, agreement_commercial_default: agreement, agreement_residential_default: agreement };

// Each of the first three cases adds what the one before it lacked, which fixes the order in which
// faults are reported. A text of blanks counts as missing.
it.each([
  [{}, 'digital_real_estate_user_required'],
  [{ user_default }, 'default_commercial_agreement_required'],
  [{ user_default, agreement_commercial_default: agreement }, 'default_residential_agreement_required'],
  [{ ...agreed, take_off_keys_text: ' ' }, 'take_off_keys_text_required'],
  [{ ...agreed, take_off_keys_text: 'Na portaria' }, undefined],
])('names the first missing setting for online rentals: %#', (given, fault) =>
  expect(digitalFault(fillDigitalParameters(given))).toBe(fault),
);

it("keeps another user's changes when saving", () => {
  // The user left the billing days at 5, so the 8 that was stored meanwhile stays. The insurance
  // value went from 0 to 100 and is kept. The installment was changed on both sides, and there the
  // user's 'agency' wins over 'tenant'.
  const before = { rental: { billing_days: 5, insurance_base_value: 0 }, invoice: { installment: 'disabled' } };
  const now = { rental: { billing_days: 8 }, invoice: { installment: 'tenant' } };
  const groups = { rental: { billing_days: 5, insurance_base_value: 100 }, invoice: { installment: 'agency' } };
  expect(editedGroups(groups, before, now)).toEqual({
    rental: { billing_days: 8, insurance_base_value: 100 },
    invoice: { installment: 'agency' },
  });
  // With no stored groups to compare, the user's groups are kept whole.
  expect(editedGroups(groups, before, {})).toEqual(groups);
});

it('offers a new agency all its legal numbers, and stores only the filled ones and those that it has added', () => {
  const regional_settings = { language: 'en-US', currency: 'USD', country: 'Brasil' };
  // The blank email stands for a line that was added but not filled in. Saving must drop it, just
  // like the legal numbers that are offered but empty.
  const edited = agencyToEdit({ regional_settings, email: [' '], cities: ['Santos'] });
  expect(edited.legal_information.map(({ name }) => name)).toContain('CNPJ');
  const saved = agencyToSave(edited);
  expect(saved).toMatchObject({ legal_information: [], email: [], regional_settings });
  expect(Object.keys(saved)).not.toEqual(expect.arrayContaining(['latitude']));
  // A number of the agency's own is stored even with an empty value, unlike the offered ones.
  const own = { name: 'Inscrição Estadual', value: '', company_type: 'all' } as const;
  expect(agencyToSave(agencyToEdit({ legal_information: [own] })).legal_information).toEqual([own]);
});

// Each string is spread into letters, so 'ABCD' gives four names: commas between the first three
// and the given word before the last.
it.each([
  ['', ''],
  ['A', 'A'],
  ['AB', 'A e B'],
  ['ABCD', 'A, B, C e D'],
])('joins the names %s', (names, text) => expect(joinNames([...names], 'e')).toBe(text));
