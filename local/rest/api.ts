import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { SUPPORT_HEADER } from '#core/requests/idempotency';
import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import type { AccessLevel, UserRules } from '#core/user/user-rules';
import { readForm, type SentForm } from '#local/files/form';
import type { Accounts } from '#local/identity/accounts';
import type { Documents } from '#local/live/documents';
import { Refusal, refuse } from '#local/refusal';
import type { Database } from '#local/store/database';
import { type RuledArea, allows, levelOn } from './rights.ts';
import { WrittenOnce } from './written-once.ts';
import { checkedBody } from './shapes.ts';

/** A request of a signed-in user. */
export interface Call<Body = unknown> {
  user: UserProfile;
  agency: AgencyAccount;
  /** The key of the agency whose records the request is about. */
  database: string;
  rules: UserRules;
  params: Record<string, string>;
  query: Record<string, string>;
  body: Body;
  /** The user's level for an area; "admin" for administrators. */
  level: (area: RuledArea) => AccessLevel;
  /** Refuses the request unless the user has this level. */
  require: (area: RuledArea, needed: AccessLevel) => void;
  /** Sets the level in the reply's header, if it differs from the user's level for the whole area. */
  answerLevel: (level: AccessLevel) => void;
  /** Sends the rules of one area in the reply's header, instead of all rules. */
  answerRules: (rules: object) => void;
  request: FastifyRequest;
  reply: FastifyReply;
}

export interface FormCall extends Call {
  form: SentForm;
}

/** A request without a sign-in. */
export type PublicCall<Body = Record<string, unknown>> = Pick<
  Call<Body>,
  'params' | 'query' | 'body' | 'request' | 'reply'
>;

export interface RouteOptions {
  /** The permission area. Replies to reads have the user's level for it in a header. */
  area?: RuledArea;
  /** The required level; by default the one for the method. */
  needs?: AccessLevel;
  /** Refuses users who aren't administrators. */
  admin?: boolean;
}

type Method = 'GET' | 'POST' | 'DELETE';
type Handler = (call: Call<never>) => unknown;

const NEEDED: Record<Method, AccessLevel> = { GET: 'read', POST: 'read_write', DELETE: 'read_write_delete' };

/**
 * Registers routes. Paths are plural for collections and singular for one record, which is changed by a POST to its own
 * path. Before a handler runs, the request's sign-in, agency, level and body are checked. Everything that a handler
 * writes is one transaction, together with the request's idempotency key. A refusal undoes it.
 */
export class Api {
  readonly #app: FastifyInstance;
  readonly #accounts: Accounts;
  readonly #documents: Documents;
  readonly #db: Database;
  readonly #once: WrittenOnce;

  constructor(app: FastifyInstance, accounts: Accounts, documents: Documents, db: Database) {
    this.#app = app;
    this.#db = db;
    this.#once = new WrittenOnce(db);
    this.#accounts = accounts;
    this.#documents = documents;
  }

  get(path: string, options: RouteOptions, handler: (call: Call) => unknown): void {
    this.#route('GET', path, options, handler);
  }

  /** Checks the body against the type argument before the handler runs: `post<Partial<Team>>(…)`. */
  post<Body = Record<string, unknown>>(
    path: string,
    options: RouteOptions,
    handler: (call: Call<NoInfer<Body>>) => unknown,
  ): void {
    this.#route('POST', path, options, handler as Handler);
  }

  /** Registers a POST with a multipart form, which is read before the handler runs. */
  postForm(path: string, options: RouteOptions, handler: (call: FormCall) => unknown): void {
    this.#app.route({
      method: 'POST',
      url: path,
      handler: async (request, reply) => {
        // Check the rights before the upload, and below again, because they may have changed during it.
        this.#admit('POST', options, request, reply);
        const form = await readForm(request);
        return this.#answer(reply, () =>
          this.#once.run(this.#admit('POST', options, request, reply), (call) => handler({ ...call, form })),
        );
      },
    });
  }

  delete(path: string, options: RouteOptions, handler: (call: Call) => unknown): void {
    this.#route('DELETE', path, options, handler);
  }

  /** Registers a route without a sign-in. The client sends no token to these paths. */
  public<Body = Record<string, unknown>>(
    method: Method,
    path: string,
    handler: (call: PublicCall<NoInfer<Body>>) => unknown,
  ): void {
    this.#app.route({
      method,
      url: path,
      handler: (request, reply) =>
        this.#answer(reply, () => {
          const call = plainCall(request, reply);
          if (method === 'POST') call.body = checkedBody(path, call.body);
          return handler(call as PublicCall<Body>);
        }),
    });
  }

  #route(method: Method, path: string, options: RouteOptions, handler: Handler | ((call: Call) => unknown)): void {
    this.#app.route({
      method,
      url: path,
      handler: (request, reply) =>
        this.#answer(reply, () => {
          const call = this.#admit(method, options, request, reply);
          if (method === 'POST') call.body = checkedBody(path, call.body);
          return this.#once.run(call, handler as (call: Call) => unknown);
        }),
    });
  }

  #answer(reply: FastifyReply, work: () => unknown): FastifyReply {
    let body: unknown;
    try {
      body = this.#db.transaction(work);
    } catch (error) {
      if (error instanceof Refusal) error.afterRollback?.();
      throw error;
    }
    if (Buffer.isBuffer(body) || typeof body === 'string') return reply.send(body);
    return reply.type('application/json').send(JSON.stringify(body ?? {}));
  }

  #admit(method: Method, options: RouteOptions, request: FastifyRequest, reply: FastifyReply): Call {
    const call = this.#call(request, reply);
    if (options.admin && !call.agency.admin) refuse(403, 'notPermitted');
    if (options.area) {
      call.require(options.area, options.needs ?? NEEDED[method]);
      if (method === 'GET') call.answerLevel(call.level(options.area));
    }
    return call;
  }

  #call(request: FastifyRequest, reply: FastifyReply): Call {
    const account = this.#accounts.verify(request.headers.authorization) ?? refuse(401, 'Invalid token');
    const user = this.#documents.get<UserProfile>('usersProfile', account.uid) ?? refuse(403, 'notPermitted');
    const agency = agencyOf(user, request.headers['x-current-database']);
    const stored = this.#documents.get<UserRules>('rules', `${agency.database}:${user.uid}`) ?? {};
    const rules: UserRules = { ...stored, admin: agency.admin };
    const level = (area: RuledArea): AccessLevel => levelOn(rules, area);
    // Set before the checks, so that refusals also tell the client that the user's rights have changed.
    reply.header('x-user-rules', headerText(rules)).header(SUPPORT_HEADER, 'true');
    return {
      ...plainCall(request, reply),
      user,
      agency,
      database: agency.database,
      rules,
      level,
      require: (area, needed) => {
        if (!allows(level(area), needed)) refuse(403, 'notPermitted');
      },
      answerLevel: (given) => void reply.header('x-access-level', given),
      answerRules: (given) => void reply.header('x-user-rules', headerText(given)),
    };
  }
}

/** Escapes all characters except ASCII, which headers don't allow. */
const headerText = (value: object): string =>
  JSON.stringify(value).replace(/[^ -~]/g, (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`);

/** Finds the agency that the request names. The header is optional for users with only one agency. */
function agencyOf(user: UserProfile, header: string | string[] | undefined): AgencyAccount {
  const named = String(header ?? '');
  const active = user.databases_config.filter((agency) => agency.active);
  if (!named && active.length > 1) refuse(400, 'Current database is required');
  return (named ? active.find((agency) => agency.database === named) : active[0]) ?? refuse(403, 'notPermitted');
}

function plainCall(request: FastifyRequest, reply: FastifyReply): PublicCall {
  return {
    params: request.params as Record<string, string>,
    query: request.query as Record<string, string>,
    body: (request.body === undefined ? {} : request.body) as Record<string, unknown>,
    request,
    reply,
  };
}
