import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import { memoryDatabase } from '#core/offline/memory-database';
import type { OfflineDocument } from '#core/offline/offline-document';
import { SyncService } from '#core/offline/sync.service';
import type { NewNotification } from './notification';
import { NotificationsService } from './notifications.service';
import { refusalWords } from './refusal-words';
import { RefusedUploads } from './refused-uploads.service';

const refused = {
  _id: 'a',
  _rev: 1,
  db_id: '0',
  code: '0',
  last_updated_at: 1,
  action: 'ERROR',
  address: 'Rua A, 1',
  neighborhood: 'Sé',
} as OfflineDocument;

it('creates one notification for a refused record, even after failed attempts', async () => {
  const told: NewNotification[] = [];
  let reachable = false;
  const store = memoryDatabase({ ...refused, refusal: 'Size < 10' });
  const retry = new Subject<void>();
  const createNotification = (notification: NewNotification): unknown =>
    reachable ? of(told.push(notification)) : throwError(() => new Error());
  TestBed.configureTestingModule({
    providers: [
      { provide: PlatformService, useValue: { isInstalledApp: true } },
      { provide: ConnectionStatusService, useValue: { isConnected: () => of(true) } },
      { provide: TranslateUtils, useValue: { getTranslation: (key: string) => key } },
      { provide: SyncService, useValue: { refused: retry } },
      { provide: NotificationsService, useValue: { createNotification } },
      {
        provide: DeviceDatabases,
        useValue: {
          owner: () => ({}),
          store: (name: string) => (name === 'properties' ? store : memoryDatabase()),
        },
      },
    ],
  });
  const end = TestBed.inject(RefusedUploads).start();
  for (const now of [false, true, true]) {
    reachable = now;
    retry.next();
    await new Promise((done) => setTimeout(done, 5));
  }
  end();
  expect(told).toEqual([
    {
      type: 'sync_property',
      title: 'sync_property_error Rua A, 1 - Sé',
      description: 'sync_property_error_description\nerror: Size &lt; 10\nsync_error_deletion_notification',
      action: 'open_property',
      app_client_database_id: 'a',
    },
  ]);
});

it.each([
  ['person', 'Contact not found', 'contact_not_found'],
  ['person', 'Contact is linked to a property', 'contact_delete_error_property'],
  ['property', 'Property not found', 'property_gone'],
  ['property', 'Property has invoice', 'property_has_invoice_error'],
  ['property', 'Size < 10', 'Size < 10'],
  ['property', 'User has no permission', 'property_update_error_permission'],
  ['property', 'User has no permission', 'property_insert_error_permission', true],
])('tells why a %s was refused with "%s": %s', (kind, message, words, isNew = false) => {
  expect(refusalWords(kind, message, isNew)).toBe(words);
});
