/*
 * Turns a user's profile and an agency's data into flat lists of key and value pairs for the
 * support chat. Single fields keep their key with '' when the value is absent, while phones and
 * emails get one numbered key per value.
 */
import type { RealEstate } from '#core/agency/real-estate';
import type { UserProfile } from '#core/user/user-profile';

type Fact = [key: string, value: string];

/**
 * Counts from 1: the phones "1" and "2" become Usuario-telefone1 and Usuario-telefone2. An empty
 * list adds no pair.
 */
const numbered = (key: string, values: readonly string[]): Fact[] =>
  values.map((value, i) => [`${key}${i + 1}`, value]);

/** The user's data that the support team sees next to the chat. */
export function userFacts({ function: work, gender, birthday, phones }: UserProfile, now: Date): Fact[] {
  const day = `${now.getUTCDate()}/${now.getUTCMonth() + 1}/${now.getUTCFullYear()}`;
  return [
    ['Usuario-ultimo-acesso-kavori', `${day} ${now.toTimeString()}`],
    ['Usuario-tipo', work ?? ''],
    ['Usuario-sexo', gender ?? ''],
    ['Usuario-nascimento', birthday ?? ''],
    ...numbered('Usuario-telefone', phones?.map((phone) => phone.number) ?? []),
  ];
}

export function agencyFacts({ company_name, site, address, city, state, country, phone, email }: RealEstate): Fact[] {
  return [
    ['Empresa-nome', company_name ?? ''],
    ['Empresa-site', site ?? ''],
    ['Empresa-endereco', address ?? ''],
    ['Empresa-cidade', city ?? ''],
    ['Empresa-estado', state ?? ''],
    ['Empresa-pais', country ?? ''],
    ...numbered('Empresa-telefone', phone?.map((entry) => entry.number) ?? []),
    ...numbered('Empresa-email', email ?? []),
  ];
}
