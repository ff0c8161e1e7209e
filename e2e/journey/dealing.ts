/*
 * The middle stages of the walk, from an empty pipeline to a won deal. A lead becomes a deal, the
 * deal gets a visit and a reservation, the reservation turns into a proposal, and winning opens
 * the form of a lease. From taking the lead onwards, each stage carries on in the page that the
 * one before left open. The property and owner must have been registered already.
 */
import type { Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { details as visitDetails, form as visitForm } from '#e2e/calendar/steps';
import { answer } from '#e2e/documents/steps';
import { expect } from '#e2e/product';
import { choose, save } from '#e2e/users/steps';
import { describeWoman } from './beginning.ts';
import { button, field, fill, openEmpty } from './steps.ts';

/** Also checks that a new deal starts in the pipeline that the board shows. */
export async function lookAtEmptyBoard(page: Page): Promise<void> {
  await openEmpty(page, 'deals', 'Você não tem nada neste funil. Comece com');
  // The button bears the name of the pipeline on show, so this opens the choice and switches from
  // sales to rentals.
  await button(page, 'Vendas').click();
  await page.getByRole('menuitem', { name: 'Locação (LOC)' }).click();
  await expect(page.getByRole('heading', { name: 'Análise de crédito' })).toBeVisible();
  await button(page, 'Novo negócio').click();
  await expect(field(page, 'Funil *')).toHaveValue('Locação (LOC)');
  // Canceling leaves no deal behind, so the one created later is still the first of its pipeline.
  await save(page.locator('deal-form'), 'Cancelar');
}

export async function takeLead(page: Page): Promise<void> {
  await openEmpty(page, 'leads', 'Não há leads ativos. Adicione um');
  await addButton(page).click();
  const form = page.getByRole('dialog', { name: 'Adicionar', exact: true });
  // The lead gets full personal data now, because the agreement later names her as a party.
  await describeWoman(form, 'Tina Moura', '52998224725');
  await choose(page, field(form, 'Mídia de origem'), 'Placa');
  await save(form);
  await expect(page.getByText('Lead cadastrado')).toBeVisible();
}

/**
 * Starts from the page of the new lead, which is why the form already names her.
 */
export async function openDeal(page: Page): Promise<void> {
  await button(page, 'Adicionar atividade').click();
  await page.getByRole('menuitem', { name: 'Adicionar negócio' }).click();
  const form = page.locator('deal-form');
  await expect(form).toContainText('Tina Moura');
  // From a lead the form proposes the sales pipeline, even though the board was last switched to
  // rentals, so the pipeline has to be chosen here.
  await expect(field(form, 'Funil *')).toHaveValue('Vendas (VND)');
  await choose(page, field(form, 'Funil *'), 'Locação (LOC)');
  await form.getByText('Alugar', { exact: true }).click();
  // Both amounts return later: 3000 as proposal, rent and billing, and 1500 as the commission on
  // home.
  await fill(form, { 'Valor *': '3000', Comissão: '1500' });
  await save(form);
  // The number shows that this is the first deal in the rental pipeline.
  await expect(page.locator('deal-info h2')).toContainText('LOC-1');
}

/**
 * The visit and the reservation use the same search and differ only in the button that opens it.
 */
async function pickTheProperty(page: Page, add: string): Promise<void> {
  await button(page, add).click();
  const search = page.locator('search-properties');
  await search.getByRole('row').filter({ hasText: 'Capote Valente' }).click();
  await save(search, 'Confirmar');
}

export async function planVisit(page: Page): Promise<void> {
  await button(page, 'Visitas: Adicionar').click();
  await pickTheProperty(page, 'Adicionar imóveis à visita');
  // The property must have arrived in the form before it is saved, or the visit could be stored
  // without it.
  await expect(visitForm(page)).toContainText('Capote Valente');
  await save(visitForm(page));
  await expect(visitDetails(page)).toContainText('Visita com Tina Moura');
  await save(visitDetails(page), 'Fechar');
  await expect(page.locator('deal-visits deal-panel-row')).toContainText('Capote Valente');
}

export async function makeProposal(page: Page): Promise<void> {
  // Locators are evaluated at each use, so the same form locator serves the reservation first and
  // the proposal afterwards.
  const [form, row] = [page.locator('property-reserve-form'), page.locator('deal-reserves deal-panel-row')];
  await button(page, 'Reservas & Propostas: Adicionar').click();
  await pickTheProperty(page, 'Adicionar imóvel');
  await expect(form).toContainText('Capote Valente');
  await save(form);
  await row.getByRole('button').first().click();
  await button(page, 'Transformar em proposta').click();
  // The proposal takes its value from the deal, not the 3200 of the property.
  await expect(field(form, 'Valor *')).toHaveValue('3.000,00');
  await save(form);
  await save(page.locator('property-reserve-details'), 'Fechar');
  await expect(row).toContainText('Proposta ativa');
}

/**
 * Agreeing to create the lease opens its form with property, owner and tenant in this order, and
 * the form stays open for the next stage. The s flag lets the pattern span line breaks.
 */
export async function win(page: Page): Promise<void> {
  await button(page, 'Ganhar').click();
  await expect(page.getByRole('alertdialog')).toContainText('Criar o aluguel?');
  await answer(page, 'Sim');
  await expect(page.locator('lease-form')).toContainText(/Capote Valente.*Olga Ribeiro.*Tina Moura/s);
}
