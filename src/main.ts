/*
 * Starts the visitor tracker, then the Angular application with its providers. Requests pass the
 * interceptors in the order they are listed, and responses pass them in reverse. The initializer
 * registers the pages needed at the start, leaves the other areas to a later import, and starts
 * the texts with the bundled English and Portuguese words.
 */
import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { inject, provideAppInitializer } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideTranslateService } from '@ngx-translate/core';
import { app } from '#app/pages';
import { AppRootComponent } from '#app/root/root.component';
import { missingTexts } from '#core/language/missing-texts';
import { TextsService } from '#core/language/texts.service';
import { Registry } from '#core/navigation/registry';
import { AuthHttpInterceptor } from '#core/requests/auth-http.interceptor';
import { RightsInterceptor } from '#core/requests/rights.interceptor';
import { SilenceInterceptor } from '#core/requests/silence.interceptor';
import { Identity } from '#platform/identity/identity';
import { providePlatform } from '#platform/providers';
import { startVisitorTracker } from '#platform/tracker/visitor-tracker';
import en from './app/first-words.en.json';
import pt from './app/first-words.pt.json';

/** Set by the build; see angular.json. */
declare const SHOWCASE: boolean;

startVisitorTracker();
void bootstrapApplication(AppRootComponent, {
  providers: [
    providePlatform(),
    provideHttpClient(withInterceptorsFromDi()),
    { provide: HTTP_INTERCEPTORS, useClass: AuthHttpInterceptor, multi: true },
    { provide: HTTP_INTERCEPTORS, useClass: RightsInterceptor, multi: true },
    { provide: HTTP_INTERCEPTORS, useClass: SilenceInterceptor, multi: true },
    provideTranslateService({ missingTranslationHandler: () => missingTexts }),
    provideAppInitializer(() => {
      const registry = inject(Registry);
      // Comes before the request for the login code below, which goes through the same registry.
      registry.register(app);
      // Load the code of the sign-in screen while the rest starts.
      if (!inject(Identity).currentUser) void registry.code('login').catch(() => undefined);
      // The dynamic import keeps the areas out of the code loaded at the start.
      registry.registerLater(async () => {
        const { areas } = await import('#app/areas');
        // With SHOWCASE false, the showcase pages are neither imported nor added to the areas.
        return SHOWCASE ? [...areas, (await import('#widgets/showcase/pages')).showcase] : areas;
      });
      // Nothing is returned from the initializer, so Angular doesn't wait for work that goes on
      // after this call.
      inject(TextsService).start({ en, pt });
    }),
  ],
});
