import { foldAccents } from '#core/texts/fold-accents';
import { isCondominiumFee } from '#leases/item-kinds';

/** The invoice of a part of a month charges a whole bill, and returns these days of it. */
const OTHER_DAYS = /, (dias já cobrados|dias fora da locação|days already charged|days outside the lease)$/;

/**
 * A name by which to compare items of leases and invoices. Users write "Condomínio" or "Taxa de condomínio", and "IPTU" or
 * "IPTU 2027".
 */
export function billName(item: { description: string }): string {
  const description = item.description.replace(OTHER_DAYS, '');
  return isCondominiumFee({ description })
    ? 'condominio'
    : foldAccents(description).replace(/\b20\d\d\b|[^a-z0-9]/g, '');
}
