import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { type Dimob, failUnread, fillDimob, type LandlordIncomeReport } from './federal-income';

/** The yearly DIMOB declaration, and the income reports that landlords need for their tax returns. */
@Injectable({ providedIn: 'root' })
export class FederalIncomeService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getDimob(year: number): Observable<Dimob> {
    return this.#get<Partial<Dimob>>(`/dimob/${year}`).pipe(map((dimob) => fillDimob(year, dimob)));
  }

  /** Creates the file for the tax office. */
  generateDimob(year: number): Observable<Dimob> {
    return this.#requests
      .new_post<Partial<Dimob>>(`${this.#api.apiUrl()}/dimob/${year}/generate`, '{}')
      .pipe(map((dimob) => fillDimob(year, dimob)));
  }

  getIncomeReports(year: number): Observable<LandlordIncomeReport[]> {
    return this.#get<{ reports: LandlordIncomeReport[] }>(`/landlord-income-reports/${year}`).pipe(
      map(({ reports }) => reports ?? failUnread()),
    );
  }

  /** The address of a landlord's report as a document. */
  getIncomeReportDocument(year: number, landlordId: string): Observable<{ url: string }> {
    return this.#get(`/landlord-income-reports/${year}/${encodeURIComponent(landlordId)}/document`);
  }

  /** Sends the reports by e-mail. Answers with the keys of the landlords for whom it worked and failed. */
  sendIncomeReports(year: number, landlordIds: readonly string[]): Observable<{ sent: string[]; failed: string[] }> {
    return this.#requests.new_post(
      `${this.#api.apiUrl()}/landlord-income-reports/${year}/send`,
      JSON.stringify({ landlords: landlordIds }),
    );
  }

  #get<T>(path: string): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path);
  }
}
