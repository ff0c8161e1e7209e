/*
 * Drives a property's photo gallery in the browser and compares what the page shows with what the
 * server has stored. A test usually shapes the stored property first, then opens its page and the
 * gallery, acts there, and reads the stored property again. Changing the record while the gallery
 * is open plays the part of a colleague, because the page still works with what it loaded before.
 * Routes stand between the page and the server to lose, refuse or delay replies, and each has to
 * be registered before the click that sends the request.
 */
import type { Locator, Page, Route } from '@playwright/test';
import { TILE } from '#core/files/picture-size';
import { expect, test } from '#e2e/product';
import { listedBy } from '#local/properties/property-records';
import { changeHouse, house, openHouse } from './details-steps.ts';
import { button, enter } from './form-steps.ts';
import { gallery, openGallery, photo, pick, tile, useGalleryMenu } from './gallery-steps.ts';

/**
 * The pattern ends right after the number, so /v1/property/12 is refused while
 * /v1/property/12/photos passes. The request never reaches the server, so nothing is stored, and
 * after one refusal the same click works. Any request to that address uses up the refusal, a read
 * as well, so call this directly before the save.
 */
const refuseNextSave = (page: Page): Promise<unknown> =>
  page.route(/\/v1\/property\/\d+$/, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });

test('photos are uploaded, filed and ordered, and get both covers; what fails is told and tried again', async ({
  page,
  product,
}) => {
  // Starting without photos, videos or covers lets the end of the test compare the complete list
  // of stored photos.
  changeHouse(product, { photos: [], multimidias: [], cover_photo: null });
  await openHouse(page, product);
  await openGallery(page);
  // A gallery without photos opens this menu by itself.
  const photos = page.getByRole('menuitem', { name: 'Fotos' });
  // Escape closes the menu only once it is there, so its appearance is awaited first.
  await expect(photos).toBeVisible();
  await page.keyboard.press('Escape');

  // The server stores the photo, but its reply is lost. The next try mustn't add it again.
  const loseReply = async (route: Route): Promise<void> => {
    // The request is really carried out here and its answer thrown away, unlike in refuseNextSave,
    // where the server never hears of it.
    await route.fetch();
    await route.fulfill({ status: 500, json: {} });
  };
  await page.route('**/photos', loseReply, { times: 1 });
  await button(gallery(page), 'Adicionar').click();
  await pick(page, photos, [photo('a.jpg')]);
  await button(gallery(page), 'Tentar de novo').click();
  // Cancelling the question about the category keeps the photo, which stays under 'photos' in the
  // list checked below. That list also has a.jpg just once, although it was sent twice.
  await button(page.locator('photo-category-form'), 'Cancelar').click();
  await expect(tile(page, 'a.jpg')).toBeVisible();
  await button(gallery(page), 'Voltar').click();
  await openGallery(page);
  // Before a picture is loaded its natural width is 0, so decode() is awaited first. The natural
  // width belongs to the loaded file and not to its place on the page, which shows that the tile
  // fetches the small size.
  const widthOf = (picture: Locator): Promise<number> =>
    picture.evaluate((shown) =>
      (shown as HTMLImageElement).decode().then(() => (shown as HTMLImageElement).naturalWidth),
    );
  expect(await widthOf(tile(page, 'a.jpg').getByRole('img'))).toBe(TILE);

  const form = page.locator('photo-category-form');
  await button(gallery(page), 'Adicionar').click();
  // The second file has a picture's name but plain text inside. It has to be reported by name
  // without holding up b.jpg, which was picked along with it.
  await pick(page, photos, [photo('b.jpg'), photo('text.jpg', Buffer.from('no'))]);
  await expect(gallery(page).getByRole('alert')).toContainText('text.jpg');
  await expect(tile(page, 'b.jpg')).toBeVisible();
  await expect(form).toHaveCount(0);
  // The category has to exist before the next upload, as the form then offers it among its
  // options.
  await useGalleryMenu(page, 'Criar categoria');
  await page.getByLabel('Descrição', { exact: true }).fill('Quintal');
  await page.keyboard.press('Enter');
  await button(gallery(page), 'Adicionar').click();
  await pick(page, photos, [photo('c.jpg'), photo('d.jpg')]);
  // The form has a category field for each photo, and only the last one is changed: d.jpg goes to
  // 'Quintal' and c.jpg stays in 'photos'.
  await form.getByLabel('Categoria').last().click();
  await page.getByRole('option', { name: 'Quintal' }).click();
  await button(form, 'Salvar').click();

  // Home moves the photo to the front of its own category. The order a, b, c becomes c, a, b,
  // which gives the positions 1, 2 and 3 expected below.
  await button(tile(page, 'c.jpg'), /c\.jpg/).press('Home');
  await button(tile(page, 'b.jpg'), 'Capa').click();
  await button(tile(page, 'd.jpg'), 'Capa interna').click();
  await button(gallery(page), 'Salvar').click();
  // The record is read once and without retries, so the notice of the finished save has to be
  // awaited before.
  await expect(page.getByText('Foto atualizada')).toBeVisible();
  const saved = house(product);
  // A cover is stored as a reference to a photo, so its name is looked up by db_id. A cover that
  // was never set gives undefined and fails the comparison.
  const named = (id: unknown): unknown => saved.photos.find(({ db_id }) => db_id === id)?.image_name;
  // Sorting compares each entry as joined text, which begins with the file name, so the order in
  // which the server keeps the photos doesn't matter. Positions count within a category, which is
  // why c.jpg and d.jpg both have 1.
  expect(saved.photos.map((one) => [one.image_name, one.category, one.position, one.private]).sort()).toEqual([
    ['a.jpg', 'photos', 2, false],
    ['b.jpg', 'photos', 3, false],
    ['c.jpg', 'photos', 1, false],
    ['d.jpg', 'Quintal', 1, true],
  ]);
  expect([named(saved.cover_photo?.db_id), named(saved.cover_photo_private?.db_id)]).toEqual(['b.jpg', 'd.jpg']);
  await button(gallery(page), 'Voltar').click();
  await expect(page.locator('property-header')).toContainText('4 Fotos');
});

test('photos on their way arrive at their property, whichever agency is chosen meanwhile', async ({
  page,
  product,
}) => {
  changeHouse(product, { photos: [], cover_photo: null });
  await openHouse(page, product);
  await openGallery(page);
  // Each upload waits 300 ms before it goes on to the server. That leaves time to try closing the
  // page and to change the agency while photos are still being sent.
  await page.route('**/photos', (route) => new Promise((done) => setTimeout(done, 300)).then(() => route.continue()));
  // The names run from 0.jpg to 8.jpg. With single digits the text order of sort() is also the
  // order of the numbers; a 10.jpg would land before 2.jpg.
  const names = Array.from({ length: 9 }, (_, i) => `${i}.jpg`);
  await button(gallery(page), 'Adicionar').click();
  await pick(
    page,
    page.getByRole('menuitem', { name: 'Fotos' }),
    names.map((name) => photo(name)),
  );
  await expect(gallery(page).getByText('Adicionando fotos: 1')).toBeVisible();
  // Closing with runBeforeUnload lets the page object, and the wait for its dialog has to start
  // together with the closing or the event could be missed. Dismissing the dialog keeps the page
  // open, which the rest of the test needs.
  const [question] = await Promise.all([page.waitForEvent('dialog'), page.close({ runBeforeUnload: true })]);
  expect(question.type()).toBe('beforeunload');
  await question.dismiss();
  await page.locator('#menu-account_real_estate').hover();
  await page.locator('menu-title-popover li').first().click();
  await expect(page.locator('home-page')).toContainText('Porto');
  // The other agency's home page can appear before the last upload has ended, so the record is
  // read again and again. Equal lists mean that no photo was lost, doubled or sent to another
  // property.
  await expect
    .poll(() =>
      house(product)
        .photos.map((one) => one.image_name)
        .sort(),
    )
    .toEqual(names);
});

test('a video and a tour are added once, and all is paged through, described and deleted', async ({
  page,
  product,
  faults,
}) => {
  // The photos stay as they were, and this list of them is the measure for the counters and the
  // cover checked later.
  const { photos } = changeHouse(product, { multimidias: [] });
  // Both embedded sites answer with this one button, which tries to load its own address over the
  // whole window.
  const body = '<button onclick="top.location = location.href">Entrar</button>';
  await page.route(/youtube\.com|tour\.example/, (route) => route.fulfill({ contentType: 'text/html', body }));
  await openHouse(page, product);
  await openGallery(page);
  // Each entry has a kind, a link the form must reject and one it must accept.
  for (const [kind, wrong, address] of [
    ['Youtube', 'https://example.com/watch?v=abc', 'https://www.youtube.com/shorts/abc_123?feature=share'],
    ['Tour virtual', 'javascript:alert(1)', 'tour.example/casa'],
  ] as const) {
    await button(gallery(page), 'Adicionar').click();
    await page.getByRole('menuitem', { name: kind }).click();
    await page.getByLabel('Link *').fill(wrong);
    await button(page, 'Salvar').click();
    await expect(page.getByLabel('Link *')).toHaveAttribute('aria-invalid', 'true');
    await page.getByLabel('Link *').fill(address);
    // The first save of the valid link is refused and the form stays open with its content. The
    // second click saves it, and the exact list below shows that this made no second entry.
    await refuseNextSave(page);
    await button(page, 'Salvar').click();
    await expect(page.getByText('não foi salvo').first()).toBeVisible();
    await button(page, 'Salvar').click();
    await expect(page.locator('form-frame')).toHaveCount(0);
  }
  // A function, because the record is read afresh at every call and changes during the test.
  const links = (): string[] => house(product).multimidias.map(({ url }) => url);
  expect(links()).toEqual(['https://youtu.be/abc_123?feature=share', 'https://tour.example/casa']);

  const stage = page.locator('picture-stage');
  const use = async (entry: string): Promise<void> => {
    await button(stage, 'Ações').click();
    await page.getByRole('menuitem', { name: entry }).click();
  };
  await button(tile(page, 'Vídeo'), 'Vídeo').click();
  // The player's address is built from the video's id alone, so ?feature=share is gone here.
  await expect(stage.locator('iframe')).toHaveAttribute('src', 'https://www.youtube.com/embed/abc_123');
  await use('Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  // After a deletion the stage stays open and moves on to the next entry, here the tour.
  await expect(stage.locator('iframe')).toHaveAttribute('src', 'https://tour.example/casa');
  // The embedded page can't navigate the app away.
  faults.expect(/navigat/);
  // If this click replaced the app, the stage used by the following steps would be gone.
  await stage.frameLocator('iframe').getByText('Entrar').click();
  await button(stage, 'Próximo').click();
  // The tour is the last entry, so going on wraps around to the first photo. With 5 photos the
  // stage shows 1 of 6, and after the deletion below 1 of 5: four photos and the tour.
  await expect(stage).toContainText(`1 de ${photos.length + 1}`);
  await use('Alterar a descrição');
  await page.getByLabel('Descrição', { exact: true }).fill('Frente da casa');
  await page.keyboard.press('Enter');
  await expect(stage).toContainText('Frente da casa');
  expect([links(), house(product).photos[0]!.description]).toEqual([['https://tour.example/casa'], 'Frente da casa']);
  await use('Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(stage).toContainText(`1 de ${photos.length}`);
  await button(stage, 'Fechar').click();
  // The deleted photo was the first, and the cover has passed to the one that followed it.
  expect(house(product).cover_photo?.db_id).toBe(photos[1]!.db_id);
});

test('a failed deletion leaves nothing for the next save to delete', async ({ page, product }) => {
  const { photos } = house(product);
  await openHouse(page, product);
  await openGallery(page);
  // The gallery's address opens it again.
  await page.reload();
  await tile(page, 'Cozinha').getByRole('checkbox').click();
  // Photos are deleted by saving the property, so refusing that one request makes the deletion
  // fail.
  await refuseNextSave(page);
  await useGalleryMenu(page, 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(page.getByText('A exclusão não foi feita')).toBeVisible();
  // The photo is still selected after the failure, so it can be moved without ticking it again.
  // This save goes through, and it would delete the photo if the failed attempt had left its
  // change behind.
  await useGalleryMenu(page, 'Mudar de categoria');
  await page.getByRole('radio', { name: 'Plantas' }).check();
  await button(page, 'Mover').click();
  await expect(page.getByRole('region', { name: 'Plantas' }).getByRole('img').last()).toHaveAttribute('alt', 'Cozinha');
  expect(house(product).photos).toHaveLength(photos.length);
});

test('who may only read a property can look at its photos and save them, and change nothing', async ({
  page,
  product,
}) => {
  // The property is listed by somebody other than the user who signs in next, which leaves that
  // user with reading only.
  const { code } = changeHouse(product, { links: [listedBy('sofia-camargo')] });
  await enter(page, product, 'bruno');
  await page.goto(`${product.address}/#/properties/${code}`);
  await openGallery(page);
  // The gallery's address has to work for a reader too, not only right after the click that opened
  // it.
  await page.reload();
  await button(gallery(page), 'Adicionar').click();
  // The ways to add something are still shown to a reader, but all three are disabled.
  await expect(page.getByRole('menuitem', { disabled: true })).toHaveCount(3);
  await page.keyboard.press('Escape');
  await tile(page, 'Sala').getByRole('checkbox').click();
  await button(gallery(page), 'Ações').click();
  const offered = page.getByRole('menuitem', { disabled: false });
  // A list with one pattern demands exactly one enabled entry, so this fails as soon as a reader
  // is offered anything else.
  await expect(offered).toHaveText([/Salvar no aparelho/]);
  // The wait for the download starts along with the click, as the event could otherwise pass
  // unnoticed.
  await Promise.all([page.waitForEvent('download'), offered.click()]);
  await button(tile(page, 'Sala'), 'Sala').click();
  await button(page.locator('picture-stage'), 'Ações').click();
  // Here every entry counts, disabled ones too: the menu of a single photo leaves out what a
  // reader may not do.
  await expect(page.getByRole('menuitem')).toHaveText([/Salvar no aparelho/]);
});

test('a new order, a deletion and a new video leave what a colleague has changed meanwhile', async ({
  page,
  product,
}) => {
  const { photos } = changeHouse(product, {
    multimidias: [{ db_id: 90, category: 'videos', url: 'https://youtu.be/a', position: 1, private: false }],
  });
  await page.route(/youtube|ytimg/, (route) => route.fulfill({ body: '' }));
  await openHouse(page, product);
  await openGallery(page);
  // Takes the first, second and fourth photo of the first photo's category, which therefore needs
  // at least four. The third is skipped.
  const [cover, kept, , gone] = photos.filter(({ category }) => category === photos[0]!.category);
  // The gallery is already open and doesn't know of these changes. Comparing with === finds the
  // photo because kept comes from the same array.
  changeHouse(product, {
    photos: photos.map((photo) => (photo === kept ? { ...photo, private: true, description: 'Só para nós' } : photo)),
    multimidias: house(product).multimidias.map((video) => ({ ...video, description: 'De cima' })),
    cover_photo: { db_id: gone!.db_id, url: gone!.url },
  });

  await useGalleryMenu(page, 'Ordenar fotos');
  // The tile is still found by its old description, as the page hasn't loaded the colleague's
  // text.
  await button(tile(page, kept!.description), new RegExp(kept!.description)).press('Home');
  // Without "Salvar" the order is only shown.
  await button(gallery(page), 'Fechar').click();
  await expect(gallery(page).getByRole('listitem').first().getByRole('img')).toHaveAttribute('alt', kept!.description);
  expect(house(product).photos.find(({ db_id }) => db_id === kept!.db_id)!.position).toBe(kept!.position);
  // Nothing is moved this time: the order left from before is saved as it is shown, which puts the
  // photo at position 1.
  await useGalleryMenu(page, 'Ordenar fotos');
  await button(gallery(page), 'Salvar').click();
  // The button is back once ordering has ended, and only then can photos be ticked for deletion.
  await expect(button(gallery(page), 'Adicionar')).toBeVisible();
  await tile(page, cover!.description).getByRole('checkbox').click();
  await useGalleryMenu(page, 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(tile(page, cover!.description)).toHaveCount(0);
  await button(gallery(page), 'Adicionar').click();
  await page.getByRole('menuitem', { name: 'Youtube' }).click();
  await page.getByLabel('Link *').fill('https://youtu.be/b');
  await button(page, 'Salvar').click();
  await expect(page.locator('form-frame')).toHaveCount(0);

  // Three saves have been sent from a page with outdated data. Had any of them written back its
  // whole copy, the colleague's description, privacy or cover would be lost.
  const saved = house(product);
  expect(saved.photos.find(({ db_id }) => db_id === kept!.db_id)).toMatchObject({
    position: 1,
    private: true,
    description: 'Só para nós',
  });
  expect(saved.cover_photo?.db_id).toBe(gone!.db_id);
  expect(saved.multimidias.map(({ url, description }) => [url, description])).toEqual([
    ['https://youtu.be/a', 'De cima'],
    ['https://youtu.be/b', ''],
  ]);
});
