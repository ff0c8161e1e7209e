/** What a typed text may stand for. */
export interface PlacePrediction {
  place_id: string;
  /** The whole address in one line. */
  description: string;
}

export interface Place {
  /** The street with its number. */
  address: string;
  neighborhood: string;
  city: string;
  /** The state's two letters. */
  state: string;
  country: string;
  zip_code: string;
}

/** Knows the addresses of the world. */
export abstract class Places {
  /** Begins a search: the questions up to the chosen place belong together, and are counted as one. */
  abstract newSessionToken(): string;
  /** The addresses that fit a typed street or postal code, the likeliest first. */
  abstract getPredictions(text: string, sessionToken: string): Promise<readonly PlacePrediction[]>;
  /** The whole address; it ends the session. */
  abstract getPlace(placeId: string, sessionToken: string): Promise<Place>;
}
