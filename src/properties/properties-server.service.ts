import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, throwError } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair, type QueryValue, toQueryText } from '#core/requests/query-text';
import type { RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import type { AccessLevel } from '#core/user/user-rules';
import { fill } from '#core/utils/fill';
import { fillProperty, type NewProperty, type Property, type Range } from './property';
import type {
  BuildingName,
  ListedInMonth,
  PropertyAtAddress,
  PropertyCloneSettings,
  PropertyCursor,
  PropertyListResult,
  PropertyMeasureUnit,
  PropertySuggestions,
  PropertyVisits,
  RegionValues,
  SalesMirror,
  ViewsGraph,
} from './property-answers';
import type { PropertyAreaType } from './property-enums';
import { insertErrorKey } from './property-refusals';
import type { SentPropertySearch } from './property-search';
import { prepareFlexibleFields } from './property-wire';

export interface PropertyReply {
  property: Property;
  accessLevel: AccessLevel | '';
  /** The property's key and code on the device. */
  _id?: string;
  code?: string;
}

export interface SavedProperty {
  db_id: string;
  code: string;
}

/** The body of a search request, with the cursor of the page. */
export interface PropertySearchBody extends Required<PropertyCursor> {
  search: SentPropertySearch;
}

/** The requests for properties. Methods fail with a `RequestError`, unless their comment says otherwise. */
@Injectable({ providedIn: 'root' })
export class PropertiesServer {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  list(query: Record<string, QueryValue> = {}): Observable<PropertyListResult> {
    return this.#get<PropertyListResult>('/properties', toQueryText(query)).pipe(map(toResult));
  }

  getPropertyWs(
    code: string,
    dbId: string | number = '',
    namespace = '',
    option = true,
    memberDatabase = '',
  ): Observable<PropertyReply> {
    const path = dbId ? `/property/${encodeURIComponent(dbId)}` : `/property/code/${encodeURIComponent(code)}`;
    const query = [
      namespace && queryPair('namespace', namespace),
      memberDatabase && queryPair('member_database', memberDatabase),
    ]
      .filter(Boolean)
      .join('&');
    return this.#requests.new_get<Property>(this.#api.apiUrl() + path, query, false, option).pipe(
      map(({ body, accessLevel }) => ({
        property: { ...body, db_id: String(body.db_id) },
        accessLevel: accessLevel ?? '',
      })),
    );
  }

  /** `queryText` is added to the path unchanged, such as "show_network_properties=true". */
  getPropertiesFromSearchWs(body: PropertySearchBody, _database = '', queryText = ''): Observable<PropertyListResult> {
    const path = `/properties/search${queryText && `?${queryText.replace(/^[&?]+/, '')}`}`;
    return this.#post<PropertyListResult>(path, body).pipe(map(toResult));
  }

  /** `database` is the network whose shared properties are searched; empty for the agency's own. */
  getPropertiesFromSearchSuggestion(
    text = '',
    onlyBuildings?: boolean,
    database = '',
  ): Observable<PropertySuggestions> {
    const search = { search_value: text, only_buildings: onlyBuildings, ...(database && { database }) };
    return this.#post('/property/search-suggestion', { search });
  }

  /** Fails with a translation key. Keys "0" aren't sent: they mark properties that were added on a phone. */
  insertPropertyWs({ db_id, code, new_code, ...property }: NewProperty): Observable<SavedProperty> {
    const keys = { ...(db_id !== '0' && { db_id }), ...(code !== '0' && { code }), new_code };
    const body = JSON.stringify({ property: { ...prepareFlexibleFields(property), ...keys } });
    return this.#requests.new_record<SavedProperty>(`${this.#api.apiUrl()}/properties`, body, 'db_id').pipe(
      map(toSaved),
      catchError((error: Partial<RequestError>) => throwError(() => insertErrorKey(error.message))),
    );
  }

  /** Saves a whole property, or its key with the changed fields. */
  updatePropertyWs(property: Partial<Property>): Observable<SavedProperty> {
    return this.#post<SavedProperty>(this.#one(property.db_id), { property: prepareFlexibleFields(property) }).pipe(
      map(toSaved),
    );
  }

  delete({ db_id }: Pick<Property, 'db_id'>): Observable<unknown> {
    return this.#requests.new_delete(this.#api.apiUrl() + this.#one(db_id));
  }

  /** Starts the copy on the server, which goes on in the background. */
  cloneProperty(dbId: string | number, settings: PropertyCloneSettings): Observable<unknown> {
    return this.#post(`${this.#one(dbId)}/clone`, settings);
  }

  /** Looks for a property at an address. `placeQuery` writes the query. */
  propertyExists(query: string): Observable<PropertyAtAddress> {
    return this.#get('/property/exists', query);
  }

  getBuildingsFromSearch(name: string): Observable<BuildingName[]> {
    return this.#get('/buildings', queryPair('name', name));
  }

  /**
   * The key is needed because two buildings may have the same name. Units without an access level of their own get that
   * of the building.
   */
  getSalesMirrorDetails(
    building_name: string,
    building_id: string,
    level?: AccessLevel | null,
  ): Observable<SalesMirror> {
    return this.#get<SalesMirror>('/building/sales-mirror', toQueryText({ building_name, building_id })).pipe(
      map((mirror) => ({
        ...mirror,
        units_grouped: (mirror?.units_grouped ?? [])
          .filter((block) => block?.properties)
          .map((block) => ({
            ...block,
            properties: block.properties.map((unit) => ({ access_level: level ?? 'read', ...fillProperty(unit) })),
          })),
      })),
    );
  }

  getPropertyMeasures(locale: string): Observable<PropertyMeasureUnit[]> {
    return this.#get('/property/measures', queryPair('language', locale));
  }

  /** The smallest and the largest area among the agency's properties. */
  getRangeAreas(
    measureType: string,
    propertyStatus: string,
    areaType: PropertyAreaType,
    propertyTypes?: string | readonly string[],
  ): Observable<Range> {
    const body = { measure_type: measureType, property_status: propertyStatus, area_type: areaType };
    return this.#post('/property/range-areas', propertyTypes ? { ...body, property_types: propertyTypes } : body);
  }

  getRegionValues(dbId: string | number): Observable<RegionValues> {
    return this.#get(`${this.#one(dbId)}/region-values`);
  }

  getVisitsProperty(dbId: string | number): Observable<PropertyVisits> {
    const none = { labels: [], site_views: [], advert_views: [], site_contacts: 0 };
    return this.#get<Partial<PropertyVisits>>(`${this.#one(dbId)}/visits`).pipe(
      map((given) => fill<PropertyVisits>({ property_visits: 0, likes: 0, contacts: [] }, given)),
      map((visits) => (visits.graph ? { ...visits, graph: fill<ViewsGraph>(none, visits.graph) } : visits)),
    );
  }

  /** The number of deals that want such a property. */
  getPropertyDealsMatch(dbId: string | number, database = ''): Observable<{ count: number }> {
    return this.#get<{ count: number }>(
      `${this.#one(dbId)}/deals-match`,
      database && queryPair('namespace', database),
    ).pipe(catchError(() => of({ count: 0 })));
  }

  getPropertyImageWs(dbId: string | number): Observable<string> {
    return this.#get<{ url: string }>(`${this.#one(dbId)}/image`).pipe(map(({ url }) => url));
  }

  /** The number of listed properties by month. Failures are emitted as a value. */
  getListingPropertyCount(
    allBrokers = false,
  ): Observable<
    | { access_level?: AccessLevel; listing_property_count: ListedInMonth[]; rules?: Record<string, unknown> }
    | RequestError
  > {
    const query = `report_name=properties_catched${allBrokers ? '&all_brokers=true' : ''}`;
    return this.#requests
      .new_get<ListedInMonth[]>(`${this.#api.apiUrl()}/reports/properties`, query, false, false)
      .pipe(
        map(({ body, accessLevel, rules }) => ({
          listing_property_count: body,
          ...(accessLevel && { access_level: accessLevel }),
          ...(rules && { rules }),
        })),
        catchError((error: RequestError) => of(error)),
      );
  }

  /** Lets the AI service write one of the property's texts. */
  generateDescriptionChatGPT(
    property: Partial<Property>,
    field: string,
    template: string,
  ): Observable<{ message: string }> {
    return this.#post('/properties/generate/description', {
      property: prepareFlexibleFields(property),
      field,
      template,
    });
  }

  #one(dbId: string | number | undefined): string {
    return `/property/${encodeURIComponent(dbId ?? '')}`;
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }

  #post<T>(path: string, body: object): Observable<T> {
    return this.#requests.new_post<T>(this.#api.apiUrl() + path, JSON.stringify(body), false, false);
  }
}

function toResult({
  cursor,
  count_pending,
  count_review,
  count,
  database,
  properties,
  networks,
}: PropertyListResult): PropertyListResult {
  return {
    cursor,
    ...(count_pending !== undefined && { count_pending, count_review: count_review ?? 0 }),
    count,
    database,
    properties,
    networks,
  };
}

const toSaved = ({ db_id, code }: { db_id: string | number; code: string | number }): SavedProperty => ({
  db_id: String(db_id),
  code: String(code),
});
