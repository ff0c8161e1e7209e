import type { Position } from '../maps/maps';

/** What a typed text may stand for. */
export interface PlacePrediction {
  place_id: string;
  /** The whole address in one line. */
  description: string;
}

export interface StreetAddress {
  /** The street with its number. */
  address: string;
  neighborhood: string;
  city: string;
  /** The state's two letters. */
  state: string;
  country: string;
  zip_code: string;
}

export interface Place extends StreetAddress, Position {}

/** Knows the addresses of the world. */
export abstract class Places {
  /** Begins a search: the questions up to the chosen place belong together, and are counted as one. */
  abstract newSessionToken(): string;
  /** The addresses that fit a typed street or postal code, the likeliest first. */
  abstract getPredictions(text: string, sessionToken: string): Promise<readonly PlacePrediction[]>;
  /** The whole address; it ends the session. */
  abstract getPlace(placeId: string, sessionToken: string): Promise<Place>;
  /** The street of a postal code of eight digits; null when there is no such code. */
  abstract getByPostalCode(digits: string): Promise<Place | null>;
  /** Where an address lies, as nearly as is known. */
  abstract locate(address: StreetAddress): Promise<Position | null>;
}
