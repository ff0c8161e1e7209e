import { areas } from '#local/areas';
import type { Services } from '#local/services';
import { demoAgencies } from './agencies.ts';
import { demoPeople } from './people.ts';

/** Fills an empty store with the demo agencies: the same records at every first start. */
export function writeDemo(services: Services, password: string): void {
  const { db, accounts } = services;
  db.exec('CREATE TABLE IF NOT EXISTS demo (area_count INTEGER)');
  if (db.one('SELECT 1 FROM demo')) return;
  db.transaction(() => {
    for (const { profile } of demoPeople) accounts.create(profile.email, password, profile.uid);
    for (const agency of demoAgencies) for (const area of areas) area.demo?.(services, agency);
    db.run('INSERT INTO demo (area_count) VALUES (?)', areas.length);
  });
}
