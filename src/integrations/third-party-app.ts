import { fill } from '#core/utils/fill';

/** An external application that uses the agency's records with its own key. */
export interface ThirdPartyApp {
  /** Null until the application is stored. */
  db_id: number | null;
  name: string;
  active: boolean;
  /** The last characters of its key, to tell keys apart. */
  key_hint: string;
  created_at: string | null;
}

export interface NewThirdPartyApp {
  db_id: number;
  /** Only in the answer to a new application. */
  api_key?: string;
}

export function fillThirdPartyApp(app: Partial<ThirdPartyApp> = {}): ThirdPartyApp {
  return fill<ThirdPartyApp>({ db_id: null, name: '', active: true, key_hint: '', created_at: null }, app);
}
