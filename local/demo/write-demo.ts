import { createHash } from 'node:crypto';
import { areas } from '#local/areas';
import type { Services } from '#local/services';
import { demoAgencies } from './agencies.ts';
import { DemoBook } from './book.ts';
import { demoPeople } from './people.ts';

/** Fills an empty database with the demo agencies. */
export function writeDemo(services: Services, password: string): void {
  const { db, accounts } = services;
  db.exec('CREATE TABLE IF NOT EXISTS demo (password TEXT)');
  const written = db.one<{ password: string }>('SELECT password FROM demo');
  const mark = createHash('sha256').update(password).digest('hex');
  if (written) {
    // Reset the passwords only after DEMO_PASSWORD has changed, so that passwords set in the product stay.
    if (written.password !== mark) for (const { profile } of demoPeople) accounts.setPassword(profile.email, password);
    db.run('UPDATE demo SET password = ?', mark);
    return;
  }
  db.transaction(() => {
    for (const { profile } of demoPeople) accounts.create(profile.email, password, profile.uid);
    for (const agency of demoAgencies) {
      const book = new DemoBook();
      for (const area of areas) area.demo?.(services, agency, book);
    }
    db.run('INSERT INTO demo (password) VALUES (?)', mark);
  });
}
