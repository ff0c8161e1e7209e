import { fill } from '#core/utils/fill';

/** An application outside that works with the agency's records by a key of its own. */
export interface ThirdPartyApp {
  /** Null until the server knows the application. */
  db_id: number | null;
  name: string;
  active: boolean;
  /** The last signs of its key, to tell keys apart. */
  key_hint: string;
  created_at: string | null;
}

export interface NewThirdPartyApp {
  db_id: number;
  /** Only for a new application. */
  api_key?: string;
}

export function fillThirdPartyApp(app: Partial<ThirdPartyApp> = {}): ThirdPartyApp {
  return fill<ThirdPartyApp>({ db_id: null, name: '', active: true, key_hint: '', created_at: null }, app);
}
