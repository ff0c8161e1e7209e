/*
 * Checks the way from a stored network to the wizard's draft and back.
 */
import { fillNetwork } from '../network';
import { checkEmptyFields, toDraft } from './network-draft';

it('adds empty rows to type in, and saves only the filled ones unchanged', () => {
  expect(toDraft()).toMatchObject({ email: [''], phone: [{ country_code: '+55', number: '' }] });
  // The added rows vanish again, and the empty periods return to 0.
  expect(checkEmptyFields(toDraft())).toEqual(fillNetwork());

  // One blank and one filled row each; the spaces around the number must survive saving.
  const phone = [' ', ' 3062-9000 '].map((number) => ({ country_code: '+351', number }));
  const social_networks = [' ', 'rede'].map((account) => ({ name: 'X', account }));
  const draft = toDraft(fillNetwork({ phone, social_networks, email: [' ', 'a@b.co'] }));
  expect(draft.phone[1]!.alpha2Code).toBe('pt');
  // The type and alpha2Code added for editing must be gone too.
  expect(checkEmptyFields(draft).phone).toEqual([phone[1]]);
  expect(checkEmptyFields(draft)).toMatchObject({
    social_networks: [social_networks[1]],
    email: ['a@b.co'],
  });
});
