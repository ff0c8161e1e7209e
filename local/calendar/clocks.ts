import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';

const USUAL = 'America/Sao_Paulo';

/** The time zone that a user reads clocks in: their own choice, else Brasília's. */
export function zoneOf({ documents }: Pick<Services, 'documents'>, uid: string): string {
  return documents.get<UserProfile>('usersProfile', uid)?.regional_settings?.timezone || USUAL;
}
