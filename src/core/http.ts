import type { Reliable } from '../platform/latest.ts';
import type { Path } from './path.ts';

/**
 * The error of a failed request, with the fields that the server sent. If it sent none, the error has `status`, `code`
 * -1, `msg` and the raw response as `detail`.
 */
export interface ApiError {
  status?: number;
  code?: number;
  msg?: string;
  detail?: unknown;
  /** No response arrived, or not in time. The cause may be the connection, not the server. */
  unreachable?: true;
  /** The device was offline, so the request was not sent. */
  unsent?: true;
  name?: string;
  stringKey?: string;
  message?: string;
  /** Why the player is banned, and for how many milliseconds from now. */
  reason?: string;
  duration?: number;
}

/** HTTP statuses of a gateway that got no response from the service behind it. */
const GATEWAY_ERRORS = [502, 504];

/**
 * Whether the server may have processed the request although its response is missing. Treating this as a failure could
 * charge the player twice.
 */
export const isResponseLost = ({ unreachable, unsent, code, status = 0 }: ApiError): boolean =>
  Boolean(unreachable && !unsent) || (code === -1 && GATEWAY_ERRORS.includes(status));

/**
 * Whether the server may have carried out a purchase despite the error: the response was lost, replaced by a proxy, or the
 * server failed after it.
 */
export const mayHaveWorked = (error: ApiError): boolean => {
  const { unsent, status = 0 } = error;
  return isResponseLost(error) || (!unsent && ((status >= 200 && status < 300) || status >= 500));
};

export interface RequestHandle {
  abort(): void;
  /** Returns a header of the response, once it has arrived. */
  header(name: string): string | null;
}

export type Ok<T> = (value: T, handle?: RequestHandle) => void;
export type Fail = (status: number, error: ApiError, handle?: RequestHandle) => void;
/** Callbacks of a request that changes data. */
export type ChangeOk<T> = Reliable<Ok<T>>;
export type ChangeFail = Reliable<Fail>;

/**
 * Header names and values. Three of them are options for the client and are not sent: `sync` lets the request outlive
 * the page, `acts` marks a GET that changes data, and `lost` marks the retry of a lost request.
 */
export type Headers = Record<string, string | number>;
export type Method = 'GET' | 'DELETE' | 'PUT' | 'POST' | 'PATCH';

type Read<T> = [success: Ok<T>, fail: Fail] | [headers: Headers | undefined, success: Ok<T>, fail: Fail];
type Write<T> =
  | [body: unknown, success: Ok<T>, fail: Fail]
  | [headers: Headers | undefined, body: unknown, success: Ok<T>, fail: Fail];

/** Base class of the HTTP clients. Every request has a URL, optional headers, a body and two callbacks. */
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

  /** Escapes text for a URL in the legacy format that the server reads: "%20", "%u2026", and "%2b" for a plus sign. */
  escape(text: string): string {
    return text.replace(/[^\w@*.\-/]/g, (character) => {
      const code = character.charCodeAt(0);
      if (character === '+') return '%2b';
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
