/*
 * Registers and edits properties through the form, then checks the stored records field by field.
 * The tests cover a full registration, a duplicate address, a unit that copies from its building,
 * an edit that competes with a colleague's, and a registration made offline. Several steps are
 * wrong on purpose, so that the form's messages are seen before the save that has to succeed.
 */
import { actAsInstalledApp } from '#e2e/installed-app';
import { pause } from '#e2e/presses';
import { expect, test } from '#e2e/product';
import { propertyRecords } from '#local/properties/property-records';
import {
  add,
  beginOffline,
  button,
  choose,
  editDevelopment,
  enter,
  field,
  fillFlat,
  save,
  stored,
} from './form-steps.ts';

const AURORA = 'Edifício Aurora Pinheiros';

test('a property is registered with its address, position, owners and features', async ({ page, product }) => {
  await enter(page, product);
  await add(page);
  // Saving the empty form has to mark the missing address instead of closing the form.
  await button(page, 'Salvar').click();
  await expect(field(page, 'Rua e número *')).toHaveAttribute('aria-invalid', 'true');

  await button(page, 'Ajustar a posição no mapa').click();
  await expect(button(page.locator('map-view'), /./).first()).toBeVisible();
  await expect(page.getByText('Mova o mapa até o marcador')).toBeVisible();
  await field(page, 'Rua e número *').fill('Capote Valente 9001');
  await page.getByRole('option', { name: /Rua Capote Valente, 9001/ }).click();
  await expect(field(page, 'Bairro *')).toHaveValue('Pinheiros');
  await field(page, 'Bloco').fill('B');
  // Block B and unit 12 are put together as the complement, which nobody types here.
  await field(page, 'Unidade').pressSequentially('12');
  await expect(field(page, 'Complemento')).toHaveValue('Bloco B - Apto. 12');
  await fillFlat(page);
  await field(page, 'Quartos').fill('2');
  await field(page, 'Área útil').pressSequentially('85,5');
  await field(page, 'Garantias aceitas').click();
  await page.getByRole('checkbox', { name: 'Caução' }).check();
  await button(page.getByRole('alertdialog'), /^ok$/i).click();
  await expect(field(page, 'Garantias aceitas')).toHaveValue('Caução');

  const owners = page.locator('property-form-owners');
  // The shares come to 60 + 30 = 90, which the form refuses further down. Raising the second one
  // to 40 makes it 100.
  for (const [name, share] of [
    ['Helena Prado', '60'],
    ['Adriana Gonçalves', '30'],
  ] as const) {
    await button(owners, /Adicionar/).click();
    await owners.getByRole('combobox').fill(name);
    await page.getByRole('option', { name }).first().click();
    await owners.getByLabel('Participação').last().fill(share);
  }
  await button(owners, /Adicionar/).click();
  // The name is typed but no option is chosen, so this owner isn't linked to a person and the save
  // has to fail. The row is removed afterwards.
  await owners.getByRole('combobox').fill('Helena');
  await button(page, 'Salvar').click();
  await expect(owners).toContainText('Escolha alguém da lista');
  await button(owners, 'Remover este proprietário').last().click();
  // Both rounds tick a feature, but the first is cancelled. The record must therefore end up with
  // Lareira and without Closet.
  for (const [feature, end] of [
    ['Closet', 'Cancelar'],
    ['Lareira', 'Confirmar'],
  ] as const) {
    await button(page, /^Características/).click();
    await page.getByRole('checkbox', { name: feature }).check();
    // A feature of farms only.
    await expect(page.getByRole('checkbox', { name: 'Curral' })).toHaveCount(0);
    await button(page.locator('features'), end).click();
    await expect(page.locator('features')).toHaveCount(0);
  }
  await button(page, 'Salvar').click();
  await expect(page.getByText('devem somar 100%')).toBeVisible();
  await owners.getByLabel('Participação').last().fill('40');
  await field(page, 'Horário de visita').fill('Só aos sábados');
  await field(page, 'Descrição do imóvel').fill('Sol da manhã & vista');
  await save(page);

  // The refused attempts above must not have left records behind, so there has to be exactly one.
  const [property, ...others] = stored(product, 'Rua Capote Valente, 9001');
  expect(others).toEqual([]);
  // The postal code was not typed, so it has to come from the chosen address. The typed 85,5 is
  // stored as the number 85.5 in both areas, and the site's link shows it rounded as 86m2. The
  // ampersand in the description is escaped, because that text is kept as HTML.
  expect(property).toMatchObject({
    ...{ zipcode: '05409-002', area: 85.5, useful_area: 85.5, sale_value: 750_000, values: { bail: true } },
    latitude: expect.closeTo(-23.57, 1),
    owners: [{ percentage: 60 }, { percentage: 40 }],
    features: [{ name: 'Lareira' }],
    visit_time: 'Só aos sábados',
    site_description: '<p>Sol da manhã &amp; vista</p>',
    // Written by the AI service.
    site_title: 'Apartamento com 2 quartos em Pinheiros',
    site_url: expect.stringMatching(`/imovel/apartamento-2-quartos-pinheiros-sao-paulo-86m2-code-${property!.code}$`),
  });
  await expect(page.locator('properties-page').getByText('Rua Capote Valente, 9001').first()).toBeVisible();
});

test('a duplicate at the address is announced, and a refused save keeps the typed values', async ({
  page,
  product,
}) => {
  // An existing property supplies the address, so the form has something to collide with.
  const twin = propertyRecords(product.services).byCode('serra-azul', '3')!;
  await enter(page, product);
  await add(page);
  await field(page, 'CEP').fill(twin.zipcode);
  await expect(field(page, 'Bairro *')).toHaveValue(twin.neighborhood);
  await field(page, 'Rua e número *').fill(twin.address);
  await field(page, 'Complemento').fill(twin.address_complement);
  // Moving to another field leaves the complement, the last part of the address, and the warning
  // is expected after that.
  await field(page, 'Quartos').click();
  const warning = page.getByRole('alertdialog');
  await expect(warning).toContainText('Já existe um imóvel neste endereço');
  await button(warning, /^ok$/i).click();
  await fillFlat(page);
  await button(page, 'Salvar').click();
  // Declining keeps the form open with its values, so it can be saved again.
  await button(warning, 'Não').click();

  // Refuses one save. The next attempt goes through without anything being typed again.
  await page.route('**/v1/properties', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await button(page, 'Salvar').click();
  await expect(page.getByText('Não foi possível salvar o imóvel').first()).toBeVisible();
  await save(page);
  // The existing property and the new one make two. A third would mean that the refused save was
  // stored after all.
  expect(stored(product, twin.address)).toHaveLength(2);
});

test("a unit takes its development's data and photos", async ({ page, product }) => {
  await enter(page, product);
  await add(page);
  // Typed before the block and the unit, which would otherwise produce a complement. The record is
  // found by this text at the end, so it must not be overwritten.
  await field(page, 'Complemento').fill('Garden 9');
  await field(page, 'Bloco').fill('A');
  await field(page, 'Unidade').fill('9');
  await page.getByRole('combobox', { name: 'Empreendimento' }).fill('Aurora');
  await page.getByRole('option', { name: AURORA }).click();
  await button(page, 'Sim').click();
  await expect(field(page, 'Bairro *')).toHaveValue('Pinheiros');
  await field(page, 'Valor de venda').fill('2000000');
  await save(page);
  const all = propertyRecords(product.services).all('serra-azul');
  const building = all.find((one) => one.building && one.building_name === AURORA)!;
  const unit = all.find((one) => one.address_complement === 'Garden 9')!;
  // The address was not typed in this test, so it can only match if it was taken from the
  // building.
  expect(unit).toMatchObject({ building: false, building_id: building.db_id, address: building.address });
  expect(unit.photos).toHaveLength(building.photos.length);
});

for (const where of ['a browser', 'the installed app'])
  test(`an edit in ${where} sends only the changed fields`, async ({ page, context, product }) => {
    if (where !== 'a browser') await actAsInstalledApp(context);
    const records = propertyRecords(product.services);
    const aurora = records.all('serra-azul').find((one) => one.building && one.building_name === AURORA)!;
    // The price stands in the title as well as in its own field, so a new price has to reach both.
    const priced = { sale_value: 900_000, site_title: 'Aurora por R$ 900.000,00' };
    const before = records.update('serra-azul', aurora.db_id, priced)!;
    await enter(page, product);
    await editDevelopment(page, AURORA);
    await field(page, 'Valor de venda').fill('850000');
    await button(page, 'Ajustar a posição no mapa').last().click();
    const map = page.locator('map-view');
    await expect(button(map, /./).first()).toBeVisible();
    const { x, y } = (await map.boundingBox())!;
    // Dragging the map 100 pixels to the right brings places further west to its centre, so the
    // longitude has to fall.
    await page.mouse.move(x + 100, y + 100);
    await page.mouse.down();
    await page.mouse.move(x + 200, y + 100, { steps: 4 });
    // A map that is thrown goes on moving for a while.
    await pause(page);
    await page.mouse.up();
    await choose(page, 'Estágio da obra', 'Nenhum');
    await page.getByRole('switch', { name: 'Exclusividade' }).last().check();
    await button(page, 'Descrição no site').last().click();
    await page.locator('rich-editor [contenteditable=true]').fill('Perto de tudo');
    await button(page.locator('property-description-editor'), 'Salvar').click();
    await expect(page.locator('property-description-editor')).toHaveCount(0);
    // A colleague changes the property while the form is open.
    records.update('serra-azul', before.db_id, {
      ...{ visit_time: 'Só de manhã', values: { ...before.values, iptu: 77 } },
      site_title: 'Na planta por R$ 900.000,00',
    });
    // The form of the new building, where the known name was typed, is still open underneath, so
    // one form remains.
    await save(page, 1);
    // The fields edited here have to change, while the colleague's visiting time and `iptu` stay.
    // The title needs both edits: it keeps the colleague's wording, with 900.000,00 replaced by
    // 850.000,00.
    await expect
      .poll(() => records.get('serra-azul', before.db_id))
      .toMatchObject({
        ...{ stage: '', site_description: '<p>Perto de tudo</p>', description: before.description },
        ...{ visit_time: 'Só de manhã', values: { iptu: 77, exclusivity: true }, site_url: before.site_url },
        site_title: 'Na planta por R$ 850.000,00',
      });
    expect(records.get('serra-azul', before.db_id)!.longitude).toBeLessThan(before.longitude);
  });

test.describe('without a connection', () => {
  test.use({ serviceWorkers: 'allow' });

  test('a property that is registered offline is uploaded automatically, once, and compared with others', async ({
    page,
    context,
    product,
    faults,
  }) => {
    // Requests fail while the connection is cut, so these errors are announced beforehand.
    faults.expect(/ERR_INTERNET_DISCONNECTED/);
    await beginOffline(page, product, 'Estrada do Sítio, 4');
    await field(page, 'Condomínio').fill('300');
    await save(page);
    // Closing the form offline must not mean that the server already has the property.
    expect(stored(product, 'Estrada do Sítio, 4')).toEqual([]);
    await context.setOffline(false);
    // The array has to match in length too, so a second upload of the same property would fail
    // here. No position was set, which leaves the latitude at 0.
    await expect
      .poll(() => stored(product, 'Estrada do Sítio, 4'))
      .toMatchObject([
        { values: { condominium: 300 }, latitude: 0, site_title: expect.stringContaining('Apartamento em Cantareira') },
      ]);
  });
});
