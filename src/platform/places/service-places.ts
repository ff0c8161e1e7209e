/*
 * Answers address lookups by asking the places service over HTTP. The methods encode their
 * arguments into a path or query, and `ask` sends it, checks the status and parses the JSON.
 */
import type { Position } from '../maps/maps';
import { settings } from '../settings';
import { type Place, type PlacePrediction, Places, type StreetAddress } from './places';

export class ServicePlaces extends Places {
  override newSessionToken(): string {
    return crypto.randomUUID();
  }

  override getPredictions(text: string, sessionToken: string): Promise<readonly PlacePrediction[]> {
    return ask(`?${new URLSearchParams({ text, session: sessionToken })}`);
  }

  override getPlace(placeId: string, sessionToken: string): Promise<Place> {
    return ask(`/${encodeURIComponent(placeId)}?${new URLSearchParams({ session: sessionToken })}`);
  }

  override async getByPostalCode(digits: string): Promise<Place | null> {
    // An unknown code arrives as a null `place` in a successful reply; an error status rejects
    // instead.
    return (await ask<{ place: Place | null }>(`/postal-code/${encodeURIComponent(digits)}`)).place;
  }

  override async locate(address: StreetAddress): Promise<Position | null> {
    return (await ask<{ position: Position | null }>(`/position?${new URLSearchParams({ ...address })}`)).position;
  }
}

async function ask<T>(question: string): Promise<T> {
  // `settings.placesUrl` has lost its trailing slash, so `question` must begin with "/" or "?".
  const reply = await fetch(settings.placesUrl + question, { signal: AbortSignal.timeout(60_000) });
  if (!reply.ok) throw new Error(String(reply.status));
  return (await reply.json()) as T;
}
