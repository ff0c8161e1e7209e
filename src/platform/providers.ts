/*
 * Binds abstract platform classes to the implementations that Angular creates when other code
 * injects them. `Places` and `Push` don't appear here, because the tokens `PlaceSearch` and
 * `DevicePush` bring their own root factories.
 */
import type { Provider } from '@angular/core';
import { BrowserDevice } from './device/browser-device';
import { Device } from './device/device';
import { DocumentStore } from './documents/document-store';
import { ServiceDocumentStore } from './documents/service-document-store';
import { FileStore } from './files/file-store';
import { ServiceFileStore } from './files/service-file-store';
import { Identity } from './identity/identity';
import { ServiceIdentity } from './identity/service-identity';
import { LiveValues } from './live-values/live-values';
import { ServiceLiveValues } from './live-values/service-live-values';
import { ScriptSupportChat } from './support-chat/script-support-chat';
import { SupportChat } from './support-chat/support-chat';

/** The implementations of the abstract classes that all other code uses. */
export function providePlatform(): Provider[] {
  // Each injector that receives this list creates its own instances. Provide it once, at the root:
  // a second `SupportChat`, for example, wouldn't know that the first had started.
  return [
    { provide: Identity, useClass: ServiceIdentity },
    { provide: DocumentStore, useClass: ServiceDocumentStore },
    { provide: LiveValues, useClass: ServiceLiveValues },
    { provide: FileStore, useClass: ServiceFileStore },
    { provide: Device, useClass: BrowserDevice },
    { provide: SupportChat, useClass: ScriptSupportChat },
  ];
}
