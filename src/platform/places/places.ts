import type { Position } from '../maps/maps';

/** A suggestion for the typed text. */
export interface PlacePrediction {
  place_id: string;
  /** The whole address in one line. */
  description: string;
}

export interface StreetAddress {
  /** Street and number. */
  address: string;
  neighborhood: string;
  city: string;
  /** Two letters. */
  state: string;
  country: string;
  zip_code: string;
}

export interface Place extends StreetAddress, Position {}

/** Finds addresses and their locations. */
export abstract class Places {
  /** Groups the requests of one search, from the first letter to the chosen place; the provider bills them as one. */
  abstract newSessionToken(): string;
  /** Suggests addresses for a typed street or postal code, the best match first. */
  abstract getPredictions(text: string, sessionToken: string): Promise<readonly PlacePrediction[]>;
  /** The whole address of a suggestion. Ends the search. */
  abstract getPlace(placeId: string, sessionToken: string): Promise<Place>;
  /** The address of a postal code of eight digits; null when the code doesn't exist. */
  abstract getByPostalCode(digits: string): Promise<Place | null>;
  /** The location of an address, as exact as it is known. */
  abstract locate(address: StreetAddress): Promise<Position | null>;
}
