/*
 * Tests the life of a user in an agency: invitation, rights, teams, transfer of records,
 * inactivation, removal and the user's own profile. The tests work through the forms and then
 * compare the result with the stored profiles, rules and records. Several of them first provoke a
 * refusal, to show that the form stays open with its values and can be sent again. Those attempts
 * click the button directly, because `save` expects the form to close.
 */
import { addButton } from '#e2e/add-button';
import { expect, PASSWORD, signIn, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { changeAccount, rulesIn } from '#local/users/user-records';
import {
  addPicture,
  AGENCY,
  button,
  choose,
  loseNextWrite,
  openAdministrator,
  openEntry,
  openProfileForm,
  profileOf,
  save,
  useRowMenu,
} from './steps.ts';

test('somebody is invited, gets rules and a team, and signs in with them', async ({ page, product, elsewhere }) => {
  await openAdministrator(page, product);
  await openEntry(page, 'Usuários e equipes');
  await addButton(page).click();
  const invitation = page.locator('user-invite-form');
  await invitation.getByLabel('E-mail').fill('bruno@kavori.local');
  await button(invitation, 'Enviar convite').click();
  // An address that already belongs to a user is refused inside the form, which stays open and is
  // filled in again with a new one.
  await expect(invitation).toContainText('já está entre os usuários');
  await invitation.getByLabel('E-mail').fill('nina@correio.exemplo');
  await invitation.getByLabel('Nome', { exact: true }).fill('Nina');
  await invitation.getByLabel('Sobrenome').fill('Rocha');
  await invitation.getByLabel('Rodízios').click();
  await page.getByRole('checkbox').first().check();
  // The choice is made in a dialog of its own, which must be closed before the invitation can be
  // sent.
  await save(page.locator('checks-dialog'), 'OK');
  await save(invitation, 'Enviar convite');

  await useRowMenu(page, 'Nina Rocha', 'Permissões');
  const rules = page.locator('user-rules');
  const [profile, hidesOwner] = [
    rules.getByLabel('Perfil de acesso'),
    rules.getByRole('switch', { name: /proprietário/ }),
  ];
  await rules.getByRole('button', { name: /^Imóveis/ }).click();
  // The manager profile fixes this switch, and the broker profile frees it again. Trying both
  // shows that the switch follows the profile each time it changes.
  await choose(page, profile, 'Gerente');
  await expect(hidesOwner).toBeDisabled();
  await choose(page, profile, 'Corretor');
  await expect(hidesOwner).toBeEnabled();
  await rules.getByRole('button', { name: /^Financeiro/ }).click();
  await choose(page, rules.getByRole('button', { name: /^Lançamentos/ }), 'Ver');
  // Changing a single right departs from the chosen profile, so the field now shows a custom one.
  await expect(profile).toHaveValue('Personalizado');
  await loseNextWrite(page, 'user/*/rules');
  // This write is lost. The form must say so and keep the choices, which the next line saves
  // unchanged.
  await button(rules, 'Salvar').click();
  await expect(rules).toContainText('As permissões não foram salvas');
  await save(rules);

  await choose(page, page.locator('users h1 button'), 'Equipes');
  await addButton(page.locator('user-teams-list')).click();
  const team = page.locator('team-form');
  await team.getByLabel('Nome').fill('Plantão');
  // The team has a name but no members yet, so exactly one field is reported.
  await button(team, 'Salvar').click();
  await expect(team).toContainText('1 campo precisa');
  await team.getByLabel('Usuários').click();
  await page.locator('users-select').getByText('Nina Rocha').click();
  await page.locator('users-select .main').click();
  await save(team);
  await expect(page.locator('user-team-profile')).toContainText(/Plantão.*Nina Rocha/);

  // Takes the last mail in the table as the invitation, so this must run before anything else
  // sends a mail.
  const mail = product.services.db.all<{ data: string }>('SELECT data FROM mails').at(-1)!;
  // The invited user gets a separate page, which doesn't share the administrator's session.
  const nina = await elsewhere();
  await nina.goto((JSON.parse(mail.data) as { link: string }).link);
  await nina.getByLabel('Telefone *').fill('11987654321');
  for (const label of ['Crie uma senha', 'Repita a senha']) await nina.getByLabel(label).fill('segredo');
  await button(nina, 'Entrar no Kavori').click();
  await expect(nina.locator('home-page')).toBeVisible();
  await nina.goto(`${product.address}/#/settings/users`);
  // It shows for a second only.
  await nina.getByText('Você não tem permissão!').waitFor();
  // The invited user was given the right to view transactions and nothing more: the rows are
  // shown, but the button to add one is missing.
  await nina.goto(`${product.address}/#/financial/transactions`);
  await expect(nina.getByRole('row').nth(1)).toBeVisible();
  await expect(addButton(nina)).toHaveCount(0);
});

test('a demoted administrator gets the rights that the form shows', async ({ page, product }) => {
  const { services } = product;
  const bruno = profileOf(product, 'bruno-nakamura');
  const { contact } = rulesIn(services, bruno, AGENCY);
  // Makes sure of the starting point: the stored rule is narrower than the manager profile, so the
  // wider right found at the end can only come from the form.
  expect(contact?.other).toBe('read');
  // Administrator rights are added on top, while the narrower rules stay stored. If the form saved
  // only the differences from what it shows, those old rules could come back into force.
  changeAccount(services, bruno, AGENCY, { admin: true });
  await openAdministrator(page, product);
  await openEntry(page, 'Usuários e equipes');
  await useRowMenu(page, 'Bruno Nakamura', 'Permissões');
  const rules = page.locator('user-rules');
  await choose(page, rules.getByLabel('Perfil de acesso'), 'Gerente');
  await rules.getByRole('button', { name: /^Financeiro/ }).click();
  await choose(page, rules.getByRole('button', { name: /^Lançamentos/ }), 'Ver');
  await save(rules);
  // The profile is read again, because `bruno` was fetched before the form was saved. One save
  // must both end the administrator rights and store every right the form showed.
  expect(rulesIn(services, profileOf(product, 'bruno-nakamura'), AGENCY)).toMatchObject({
    admin: false,
    contact: { other: 'read_write_delete' },
    finances: { finances: 'read' },
  });
});

test("a leaving user's records are handed on; they are inactivated, and come back", async ({ page, product }) => {
  // Counts anew at each call, so the same function serves before and after the transfer.
  const managedBy = (manager: string): number => contactRecords(product.services).count(AGENCY, { manager });
  // The sum is kept because the receiver already has records: if the two manage 7 and 5 before,
  // the result must be 0 and 12, with nothing lost or counted twice.
  const both = managedBy('bruno-nakamura') + managedBy('sofia-camargo');
  await openAdministrator(page, product);
  await openEntry(page, 'Transferir dados');
  const form = page.locator('user-data-transfer');
  await choose(page, form.getByLabel('Transferir de'), 'Bruno Nakamura');
  await form.getByLabel('Transferir para').fill('sof');
  await page.getByRole('option', { name: 'Sofia Camargo' }).click();
  await button(form, 'Transferir').click();
  // The confirmation has a button with the same name as the form's, so it is looked up inside the
  // dialog.
  await button(page.getByRole('alertdialog'), 'Transferir').click();
  await expect(page.getByText(/Registros transferidos para Sofia Camargo/)).toBeVisible();
  expect([managedBy('bruno-nakamura'), managedBy('sofia-camargo')]).toEqual([0, both]);

  await openEntry(page, 'Usuários e equipes');
  const rows = page.locator('user-item');
  await useRowMenu(page, 'Ana Martins', 'Permissões');
  // For the user who opened the account, an explanation takes the place of the rights, as these
  // can't be reduced.
  await expect(page.getByText(/Quem abriu a conta é sempre administrador/)).toBeVisible();
  await rows.getByText('Ana Martins').click();
  await page.getByRole('tab', { name: 'Atividades' }).click();
  // The transfer is recorded in the log of the administrator who made it, with both names.
  await expect(page.locator('user-profile')).toContainText('Bruno Nakamura → Sofia Camargo');

  await useRowMenu(page, 'Bruno Nakamura', 'Inativar');
  await button(page.getByRole('alertdialog'), 'Inativar').click();
  await expect(rows.getByText('Bruno Nakamura')).toBeHidden();
  // Inactivation keeps the profile and only switches off its entry for the agency, which is what
  // makes the later return possible.
  expect(profileOf(product, 'bruno-nakamura').databases_config[0]!.active).toBe(false);
  await choose(page, page.locator('users h1 button'), 'Inativos');
  // The second row was already inactive. It remains after the reactivation and shows that the list
  // holds exactly the inactive users.
  await expect(rows).toHaveText([/Bruno/, /Carla/]);
  await useRowMenu(page, 'Bruno Nakamura', 'Reativar');
  await expect(rows).toHaveText([/Carla/]);

  // The current filter lists inactive users only, so it has to be changed before an active one can
  // be removed.
  await choose(page, page.locator('users h1 button'), 'Todos os usuários');
  await rows.getByText('Marcos Vidal').click();
  await useRowMenu(page, 'Marcos Vidal', 'Remover');
  await button(page.getByRole('alertdialog'), 'Remover').click();
  await expect(page.locator('users-page').getByText('Marcos Vidal')).toHaveCount(0);
});

test('a broker edits his own profile: photo, password and language', async ({ page, product }) => {
  await signIn(page, product, 'bruno');
  await page.getByRole('button', { name: /Sua conta/ }).click();
  await button(page, 'Meu perfil').click();
  await expect(page.locator('user-profile-details a').first()).toHaveAttribute(
    'href',
    'https://www.serraazul.exemplo/bruno',
  );
  await openProfileForm(page);
  const form = page.locator('user-profile-form');
  await form.getByLabel('Apelido').fill('sofia.camargo');
  await form.getByLabel('Nova senha').fill('outra-senha');
  // Two things are wrong at once: the nickname is taken, and a new password needs the current one.
  // Both must be reported after a single attempt.
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Outra pessoa já usa este apelido');
  await expect(form.getByLabel('Senha atual')).toHaveAttribute('aria-invalid', 'true');
  await form.getByLabel('Apelido').fill('brunão');
  await form.getByLabel('Senha atual').fill('errada');
  await form.getByLabel('CEP').fill('01424001');
  // The street is filled in from the postal code, so waiting for it also keeps a late answer from
  // changing the form during the save.
  await expect(form.getByRole('textbox', { name: 'Endereço', exact: true })).toHaveValue(/Lorena/);
  await choose(page, form.getByLabel('Idioma'), 'English (US)');
  await addPicture(page);

  // Aborts one upload only. The first save therefore stops at the photo, and the second gets past
  // it and fails on the wrong password.
  await page.route('**/files/**', (route) => route.abort(), { times: 1 });
  await button(form, 'Salvar').click();
  await expect(form).toContainText('A foto não foi enviada');
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Esta não é a sua senha atual');
  // The refused save must not have stored a part of the form, such as the nickname.
  expect(profileOf(product, 'bruno-nakamura').nickname).toBe('bruno.nakamura');
  await form.getByLabel('Senha atual').fill(PASSWORD);
  await save(form);

  // The tab's English name shows that the new language takes effect at once, without another
  // sign-in.
  await expect(page.getByRole('tab', { name: 'Details' })).toBeVisible();
  await expect(page.locator('user-profile-info img')).toHaveAttribute('src', /users\/bruno-nakamura\/profile-photo/);
  // Signing in with the new password proves that it was really changed; the uid confirms that it
  // opens the same account.
  expect(product.services.accounts.signIn('bruno@kavori.local', 'outra-senha').uid).toBe('bruno-nakamura');
});

test("a colleague's time zone is set without changing their language", async ({ page, product }) => {
  const language = { language: 'en-US', local: 'en-US' };
  // Set before the sign-in, so the page opens in English while the colleague's profile stays in
  // Portuguese.
  product.services.documents.update('usersProfile', 'ana-martins', { regional_settings: language });
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/user-profile/sofia.camargo`);
  await openProfileForm(page, 'Actions', 'Edit');
  const form = page.locator('user-profile-form');
  await form.getByLabel('Time zone').click();
  // The keys go to whatever has the focus, so the list must have received it before the zone is
  // typed.
  await expect(page.getByRole('listbox')).toBeFocused();
  await page.keyboard.type('America/Bahia');
  await page.keyboard.press('Enter');
  await save(form, 'Save');
  // `toEqual` compares the whole object: the zone is added, and the editor's own `en-US` hasn't
  // slipped into the colleague's settings.
  expect(profileOf(product, 'sofia-camargo').regional_settings).toEqual({
    language: 'pt-BR',
    local: 'pt-BR',
    timezone: 'America/Bahia',
  });
});

test("a partner's profile names their own agency, and can't be edited", async ({ page, product }) => {
  await signIn(page, product, 'bruno');
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/user-profile/diego.vale`);
  await expect(page.locator('user-profile-info')).toContainText(/Diretor\s+em\s+Vale Grande/);
  // Neither tabs nor a menu are offered, so there is no way from here to the edit form.
  await expect(page.locator('user-profile').locator('tab-bar, [aria-haspopup=menu]')).toHaveCount(0);
  await page.goto(`${product.address}/#/user-profile/nobody`);
  // An unknown nickname leads back to the home page instead of showing an empty profile.
  await expect(page.locator('home-page')).toBeVisible();
});
