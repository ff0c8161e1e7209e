/*
 * Tests the pure functions that complete the agency's stored settings and company data with
 * defaults, prepare lease settings for saving, and choose labels and legal entries by company
 * type. Each test passes plain objects and compares the results, so no server or Angular setup is
 * needed.
 */
import { fillParameters, generatesCodes, rentalToSave } from './fill-parameters';
import { fillRealEstate, legalEntries, logoAddress, nameLabels } from './fill-real-estate';

it('fills the settings that the agency has left open', () => {
  // A billing_days of 0 counts as unset for contracts and becomes 10, while leases keep 0 until
  // they are saved.
  const filled = fillParameters({ rental: { interest_percent: 1 }, contract: { billing_days: 0 } });
  expect(filled).toMatchObject({
    rental: { interest_percent: 1, billing_days: 0, categories: {}, users_to_vacation_rental: ['all'] },
  });
  // As in new leases.
  expect(filled.rental.onlending_report_auto_send_by_email).toBe(true);
  expect(filled).toMatchObject({
    contract: { billing_days: 10 },
    invoice: { installment: 'disabled' },
    digital_real_estate: null,
    codes: [],
  });
  expect(fillParameters({ digital_real_estate: { active: true } }).digital_real_estate).toMatchObject({
    allowed_billing_days: ['all'],
    credit_approval_rate: 0,
  });
});

// A notice of 0 or above 90 days falls back to 30, and 90 itself is kept. Days ahead are raised to
// at least 1, so both 0 and -2 become 1.
it.each([
  [0, 30, 0, 1],
  [90, 90, 5, 5],
  [91, 30, -2, 1],
])(
  'stores a notice of %i days as %i, and an invoice made %i days ahead as %i',
  (notice, storedNotice, ahead, storedAhead) => {
    const { rental } = fillParameters({});
    const saved = rentalToSave({
      ...rental,
      guarantee_expiring_notify_days: notice,
      insurance_expiring_notify_days: notice,
      billing_days: ahead,
    });
    expect(saved).toMatchObject({
      guarantee_expiring_notify_days: storedNotice,
      insurance_expiring_notify_days: storedNotice,
      billing_days: storedAhead,
    });
  },
);

it('tells whether the server generates the codes of a kind of record', () => {
  const codes = [{ code_type: 'property', auto_generate: true }];
  expect(generatesCodes({ codes }, 'property')).toBe(true);
  // Without an entry for the kind of record, the answer is false, not undefined.
  expect(generatesCodes({ codes }, 'lease')).toBe(false);
});

it('has different labels and legal entries for companies and persons', () => {
  const data = fillRealEstate({
    company_type: 'legal_entity',
    legal_information: [
      { name: 'CNPJ', value: '1', company_type: 'legal_entity' },
      { name: 'CPF', value: '2', company_type: 'individual' },
      { name: 'CRECI', value: '3', company_type: 'all' },
    ],
  });
  // Entries for "all" appear with either company type, so CRECI is in both lists.
  const names = (record: typeof data): string[] => legalEntries(record).map((entry) => entry.name);
  expect([names(data), nameLabels(data).trade_mark]).toEqual([['CNPJ', 'CRECI'], 'legal_entity_trademark']);
  const person = { ...data, company_type: 'individual' as const };
  expect([names(person), nameLabels(person).company_name]).toEqual([['CPF', 'CRECI'], 'individual_name']);
  // Without a company type the key is spelled without the first underscore, unlike the one for
  // legal_entity.
  expect(nameLabels(fillRealEstate({})).trade_mark).toBe('legalentity_trademark');
  // Only the web address gets the size suffix; a data URL holds the image itself and stays
  // unchanged.
  expect([logoAddress('https://files/logo'), logoAddress('data:image/png;base64,x')]).toEqual([
    'https://files/logo=s180',
    'data:image/png;base64,x',
  ]);
});
