import { fillNetwork } from '../network';
import { checkEmptyFields, tickAll, tickOne, toDraft } from './network-draft';

it('adds empty rows to type in, and saves only the filled ones unchanged', () => {
  expect(toDraft()).toMatchObject({ email: [''], phone: [{ country_code: '+55', number: '' }] });
  expect(checkEmptyFields(toDraft())).toEqual(fillNetwork());

  const phone = [' ', ' 3062-9000 '].map((number) => ({ country_code: '+351', number }));
  const social_networks = [' ', 'rede'].map((account) => ({ name: 'X', account }));
  expect(checkEmptyFields(toDraft(fillNetwork({ phone, social_networks, email: [' ', 'a@b.co'] })))).toMatchObject({
    phone: [phone[1]],
    social_networks: [social_networks[1]],
    email: ['a@b.co'],
  });
});

describe('the first members of a new network', () => {
  const colleagues = { database: 'here', maker: 'me', uids: ['a', 'me', 'b'] };

  it.each([
    ['', 'a', false, 'me b'],
    ['me a b', 'a', false, 'me b'],
    ['me', 'b', true, 'me b'],
    // An empty list would mean all users.
    ['me b', 'b', false, 'me'],
  ])('of "%s", with %s ticked: %s', (before, uid, ticked, after) => {
    const members = (before.match(/\w+/g) ?? []).map((user_id) => ({ database: 'here', user_id }));
    expect(tickOne(members, uid, ticked, colleagues).map(({ user_id }) => user_id)).toEqual(after.split(' '));
  });

  it('are the whole agency, or only the creator', () => {
    expect(tickAll(true, colleagues)).toEqual([]);
    expect(tickAll(false, colleagues)).toEqual([{ database: 'here', user_id: 'me' }]);
  });
});
