/*
 * Checks what can be done from a property's details, and who can do it. The tests change the page
 * through switches, menus and forms, then compare the stored records, since a switch that looks
 * right may not have been saved. Failures come from routes that answer with status 500, and a
 * colleague's changes are written directly to the records.
 */
import { actAsInstalledApp, appIsKept } from '#e2e/installed-app';
import { expect, test } from '#e2e/product';
import { propertyRecords } from '#local/properties/property-records';
import { AGENCY, changeHouse, house, openHouse, toggle, useMenu } from './details-steps.ts';
import { button, enter, field, save, stored } from './form-steps.ts';

test('a property is reviewed, published and marked from its details, and a refused switch goes back', async ({
  page,
  product,
}) => {
  // The values are kept from before the switches are used, for the comparison further down.
  const { values } = changeHouse(product, { status: 'pending' });
  await openHouse(page, product);
  await page.locator('pending-card').getByRole('button').click();
  // It was reserved while it awaited the review.
  await expect(page.locator('property-label')).toContainText('Reservado');

  await toggle(page, 'Publicar no meu site').click();
  await expect(button(page, 'Ver no site')).toBeVisible();
  await expect(button(page, 'Facebook')).toBeDisabled();
  await toggle(page, 'Exclusividade').click();
  await toggle(page, 'Disponível para locação online').click();
  await expect(toggle(page, 'Disponível para locação online')).toBeChecked();
  // Polls because a switch is saved in the background. Spreading the earlier values shows that
  // turning on exclusivity leaves the rest of them as they were.
  await expect
    .poll(() => house(product))
    .toMatchObject({
      status: 'reserved',
      site_publish: true,
      available_digital_real_estate: true,
      values: { ...values, exclusivity: true },
    });

  // Refuses the saving request alone. Other methods fall through, so the page can still read the
  // property.
  await page.route(/\/property\/\d+$/, (route) =>
    route.request().method() === 'POST' ? route.fulfill({ status: 500, json: {} }) : route.fallback(),
  );
  await toggle(page, 'Inativo').click();
  await expect(page.getByText(/não foi (salvo|atualizado|alterado)/)).toBeVisible();
  await expect(toggle(page, 'Inativo')).not.toBeChecked();
  // The refusal has to be lifted before the second click, or that one would be undone too.
  await page.unrouteAll();
  await toggle(page, 'Inativo').click();
  await expect(page.locator('property-label')).toContainText('Inativo');
  await expect(page.getByRole('row').filter({ hasText: 'Cayowaá, 918' })).toHaveCount(0);
});

test('an edit shows in the details and the list, and a unit gets its building, which can be deleted', async ({
  page,
  product,
}) => {
  // The house gets the name of a building that it isn't linked to yet. Its code later tells the
  // unit from the new building, as both have the same address.
  const { code } = changeHouse(product, { building_name: 'Vila das Acácias' });
  await openHouse(page, product);
  await useMenu(page, 'Editar');
  await field(page, 'Valor de venda').fill('2200000');
  await save(page);
  await expect(page.locator('property-values')).toContainText('2.200.000,00');
  await expect(page.locator('long-list [aria-current]')).toContainText('2.200.000');

  await button(page, 'Abrir o empreendimento').click();
  await button(page, 'Sim').click();
  await expect(page.locator('property-label').last()).toContainText('Vila das Acácias - Casa');
  // A function, so that each poll reads the records again.
  const both = (): unknown => stored(product, 'Rua Cayowaá, 918').map((one) => [one.code, one.building_id]);
  const building = stored(product, 'Rua Cayowaá, 918').find((one) => one.building)!;
  expect(both()).toContainEqual([code, building.db_id]);
  expect(building.site_url).not.toContain(`-code-${code}`);

  await useMenu(page, 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  // The unit has to outlive its building and lose the link: two pairs become one, with null as the
  // building.
  await expect.poll(both).toEqual([[code, null]]);
  await expect(page.getByText('Vila das Acácias - Casa')).toHaveCount(0);
});

test("a broker is told of a failure, then reads a colleague's property and can change nothing", async ({
  page,
  product,
}) => {
  const [theirs] = propertyRecords(product.services).all(AGENCY, { active: true, users: { has: 'sofia-camargo' } });
  await enter(page, product, 'bruno');
  // Fails the first request for the property and lets the next one through, so the second visit
  // succeeds.
  await page.route('**/property/code/*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await page.goto(`${product.address}/#/properties/${theirs!.code}`);
  await expect(page.getByText('Não foi possível carregar este imóvel')).toBeVisible();
  await page.goto(`${product.address}/#/properties/${theirs!.code}`);
  await expect(page.locator('property-label')).toContainText(`Cód: ${theirs!.code}`);
  await expect(toggle(page, 'Publicar no meu site')).toBeDisabled();
  await expect(page.locator('[role=switch]:enabled')).toHaveCount(0);
  await button(page.locator('property-toolbar'), 'Ações').click();
  await expect(page.getByRole('menuitem', { name: 'Editar' })).toBeDisabled();
  await page.keyboard.press('Escape');

  await page.locator('network-group').getByRole('row').first().click();
  await expect(page.locator('property-data')).toContainText('Belo Horizonte - MG');
  await expect(toggle(page, 'Inativo')).toHaveCount(0);
});

test.describe('without a connection', () => {
  // The offline app depends on its service worker, so this group has to allow one.
  test.use({ serviceWorkers: 'allow' });

  test('the installed app keeps a switch without a connection, and sends it alone', async ({
    page,
    context,
    product,
  }) => {
    await actAsInstalledApp(context);
    await openHouse(page, product);
    // The app has to be stored before the connection is cut.
    await appIsKept(page);
    await context.setOffline(true);
    await toggle(page, 'Imóvel com placa').setChecked(!house(product).values['with_plaque']);
    await expect(page.getByText('Salvando...')).toHaveCount(0);
    await expect(page.locator('property-summary')).toContainText('IPTU');
    // Another value changes on the server while the switch waits. If the app sent all its values,
    // it would put the old `iptu` back. With the plaque off at first, the end result has `iptu` at
    // 1 and the plaque on.
    const { values } = changeHouse(product, { values: { ...house(product).values, iptu: 1 } });
    await context.setOffline(false);
    await expect.poll(() => house(product).values).toEqual({ ...values, with_plaque: !values['with_plaque'] });
  });
});
