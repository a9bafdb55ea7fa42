import type { Path } from './path.ts';

/**
 * What a failure callback learns. The services send their own fields; a reply without any gives the network form:
 * `status`, `code` -1, `msg` and the raw reply as `detail`.
 */
export interface ApiError {
  status?: number;
  code?: number;
  msg?: string;
  detail?: unknown;
  /** No answer came, or not in time: the connection may be to blame, and the service need not be closed. */
  unreachable?: true;
  /** There was no connection over which the question could have left. */
  unsent?: true;
  name?: string;
  stringKey?: string;
  message?: string;
  /** Why the player is banned, and for how many milliseconds from now on. */
  reason?: string;
  duration?: number;
}

/** How a gateway says that it has heard nothing from the service behind it. */
const SILENCE = [502, 504];

/** Whether nobody can tell if the service has acted: whoever takes that for a failure pays twice. */
export const isUnanswered = ({ unreachable, unsent, code, status = 0 }: ApiError): boolean =>
  Boolean(unreachable && !unsent) || (code === -1 && SILENCE.includes(status));

export interface RequestHandle {
  abort(): void;
  /** A header of the reply, once it is there. */
  header(name: string): string | null;
}

export type Ok<T> = (value: T, handle?: RequestHandle) => void;
export type Fail = (status: number, error: ApiError, handle?: RequestHandle) => void;
/**
 * Header names and values. Three of them send nothing: `sync` lets the request outlive the page, `acts` says that a GET
 * changes something, and `lost` that it has been lost before.
 */
export type Headers = Record<string, string | number>;
export type Method = 'GET' | 'DELETE' | 'PUT' | 'POST' | 'PATCH';

type Read<T> = [success: Ok<T>, fail: Fail] | [headers: Headers | undefined, success: Ok<T>, fail: Fail];
type Write<T> =
  | [body: unknown, success: Ok<T>, fail: Fail]
  | [headers: Headers | undefined, body: unknown, success: Ok<T>, fail: Fail];

/** The form of every request: an address, headers where there are any, a body, and two callbacks. */
export abstract class Http {
  abstract request<T>(
    method: Method,
    url: Path,
    headers: Headers | undefined,
    body: unknown,
    success: Ok<T>,
    fail: Fail,
  ): RequestHandle;

  get<T>(url: Path, ...rest: Read<T>): RequestHandle {
    return this.read('GET', url, rest);
  }

  del<T>(url: Path, ...rest: Read<T>): RequestHandle {
    return this.read('DELETE', url, rest);
  }

  put<T>(url: Path, ...rest: Write<T>): RequestHandle {
    return this.write('PUT', url, rest);
  }

  post<T>(url: Path, ...rest: Write<T>): RequestHandle {
    return this.write('POST', url, rest);
  }

  patch<T>(url: Path, ...rest: Write<T>): RequestHandle {
    return this.write('PATCH', url, rest);
  }

  /** Escapes text for an address in the old form that the services read: "%20", "%u2026", and "%2b" for a plus. */
  escape(text: string): string {
    return text.replace(/[^\w@*.\-/]/g, (sign) => {
      const code = sign.charCodeAt(0);
      if (sign === '+') return '%2b';
      return code < 256 ? `%${hex(code, 2)}` : `%u${hex(code, 4)}`;
    });
  }

  private read<T>(method: Method, url: Path, rest: Read<T>): RequestHandle {
    const [headers, success, fail] = rest.length === 2 ? [undefined, ...rest] : rest;
    return this.request(method, url, headers, undefined, success, fail);
  }

  private write<T>(method: Method, url: Path, rest: Write<T>): RequestHandle {
    const [headers, body, success, fail] = rest.length === 3 ? [undefined, ...rest] : rest;
    return this.request(method, url, headers, body, success, fail);
  }
}

const hex = (code: number, digits: number): string => code.toString(16).toUpperCase().padStart(digits, '0');
