import type { UserEntry } from '#core/user/users.service';
import type { MentionedUser } from '../timeline-note';
import { fromEditor, mentionable, mentionedIn, toEditor } from './note-content';
import { NoteDraft } from './note-drafts.service';

const ana: MentionedUser = { name: 'Ana Lima', db_id: 'ana', nickname: 'ana' };
/**
 * Shares the name of `ana`, and the uid begins with hers. Matching by name alone, or trying the
 * shorter uid first, would pick the wrong user.
 */
const namesake: MentionedUser = { name: 'Ana Lima', db_id: 'ana-2', nickname: 'analima' };
const bia: MentionedUser = { name: 'Bia Lima', db_id: 'bia', nickname: 'bia' };
/**
 * Unescaped, this name would end the attribute and add an image. `$&` would expand if the name
 * were used as a replacement string.
 */
const odd: MentionedUser = { name: '"><img src=x> $&', db_id: 'odd', nickname: '' };
const users = [ana, namesake, bia, odd];
const badge = (user: MentionedUser): string => toEditor({ content: `@user:${user.db_id}`, users_mentioned: [user] });

it.each<[string, string, string, MentionedUser[]]>([
  ['nothing', '<div><br></div>', '', []],
  ['lines', '<div>um</div><div><br></div><div>dois<br>três</div>', 'um<br><br>dois<br>três', []],
  ['other markup', '<div><b>a</b>&nbsp;&lt;b&gt; &amp; "c"<img src=x></div>', 'a &lt;b&gt; &amp; "c"', []],
  ['the second of two namesakes', `<div>${badge(namesake)} viu</div>`, '@user:ana-2 viu', [namesake]],
  ['somebody twice', `<div>${badge(ana)} e ${badge(ana)}</div>`, '@user:ana e @user:ana', [ana]],
  ['a typed name', '<div>@Bia Lima, veja</div>', '@Bia Lima, veja', []],
  [
    'the typed name of a mentioned user',
    `<div>${badge(bia)}: @Bia Lima, veja; bia@Bia Limas</div>`,
    '@user:bia: @user:bia, veja; bia@Bia Limas',
    [bia],
  ],
  ['somebody who has left', badge({ ...ana, db_id: 'gone' }), '@Ana Lima', []],
])('stores %s', (_, html, content, users_mentioned) => {
  expect(fromEditor(html, users)).toEqual({ content, users_mentioned });
});

it('converts stored notes to the editor and back without changes, for any names and uids', () => {
  const note = { content: '@user:ana, @user:ana-2<br>@user:odd @user:nobody', users_mentioned: [ana, namesake, odd] };
  expect(toEditor(note)).not.toContain('<img');
  expect(fromEditor(toEditor(note), users)).toEqual(note);
});

it('lists mentioned users in the order in which they were picked', () => {
  const draft = new NoteDraft();
  // Bia is picked first, then Ana is put before her in the text. The result follows the picks, not
  // the text.
  const [first, text] = [badge(bia), `${badge(ana)} e ${badge(bia)}`];
  for (const typed of [first, text]) draft.rememberPicked(mentionedIn(typed));
  expect(fromEditor(text, draft.inOrderPicked(users)).users_mentioned).toEqual([bia, ana]);
});

it('offers all users except invited ones, the active ones first', () => {
  const user = (fullname: string, more: Partial<UserEntry>): UserEntry => ({
    uid: fullname,
    db_id: '',
    fullname,
    ...more,
  });
  const offered = mentionable([
    user('Alda', { active: false }),
    user('Zé', { active: true }),
    user('Bia', { active: true, status: 'pending' }),
    user('caio', { active: true }),
  ]);
  // Bia is missing because she is pending. Alda would be first by name, but comes last because she
  // is inactive.
  expect(offered.map(({ name }) => name)).toEqual(['caio', 'Zé', 'Alda']);
});
