import { date, isDate, type Moment } from '../core/dates.ts';
import type { Fail, Ok } from '../core/http.ts';
import { isRecord } from './merge.ts';

/**
 * Validates data from outside, once, where they enter. A shape returns a typed value, or undefined if the value does
 * not fit. `record` takes the required fields and the optional ones; an optional field that does not fit is left out:
 *
 *     const photo = record<Photo>({ pid: id }, { pending: oneOf(0, 1) });
 *     http.get(api`/albums/${userId}`, reading(listOf(photo), success, fail), fail);
 */
export type Shape<T> = (value: unknown) => T | undefined;

export const text: Shape<string> = (value) => (typeof value === 'string' ? value : undefined);

/** Some servers send numbers as text, and ids as numbers. */
export const number: Shape<number> = (value) => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof read === 'number' && Number.isFinite(read) ? read : undefined;
};
export const id: Shape<string> = (value) => (typeof value === 'number' ? String(value) : text(value));

/** A flag. Every truthy value counts as set. */
export const mark: Shape<1> = (value) => (value ? 1 : undefined);

export const moment: Shape<Date> = (value) => {
  if (!value || !isMoment(value)) return undefined;
  const read = date(value);
  return isDate(read) ? read : undefined;
};
const isMoment = (value: unknown): value is Moment =>
  typeof value === 'string' || typeof value === 'number' || value instanceof Date;

/** Milliseconds. The servers send times as a number or as text. */
export const time: Shape<number> = (value) => number(value) ?? moment(value)?.getTime();

export const oneOf =
  <T extends string | number>(...values: T[]): Shape<T> =>
  (value) =>
    values.find((one) => one === value || one === number(value));

export const or =
  <T>(shape: Shape<T>, otherwise: T): Shape<T> =>
  (value) =>
    shape(value) ?? otherwise;

export const listOf =
  <T>(shape: Shape<T>): Shape<T[]> =>
  (value) =>
    Array.isArray(value) ? value.map(shape).filter((one) => one !== undefined) : undefined;

/** A record with keys from outside. The result has no prototype, so a lookup never finds an inherited property. */
export const tableOf =
  <T>(shape: Shape<T>): Shape<Record<string, T>> =>
  (value) => {
    if (!isRecord(value)) return undefined;
    const table: Record<string, T> = Object.create(null);
    for (const [name, one] of Object.entries(value)) {
      const read = shape(one);
      if (read !== undefined) table[name] = read;
    }
    return table;
  };

type MayLack<T, K extends keyof T> = Partial<Pick<T, K>> extends Pick<T, K> ? K : never;
type Needed<T> = { [K in keyof T as K extends MayLack<T, K> ? never : K]: Shape<T[K]> };
type Extra<T> = { [K in keyof T as MayLack<T, K>]-?: Shape<NonNullable<T[K]>> };

export const record =
  <T extends object>(needed: Needed<T>, extra: Extra<T>): Shape<T> =>
  (value) => {
    if (!isRecord(value)) return undefined;
    const read = { ...value };
    for (const [name, shape] of Object.entries<Shape<unknown>>({ ...needed, ...extra })) {
      const part = shape(value[name]);
      if (part !== undefined) read[name] = part;
      else if (name in needed) return undefined;
      else delete read[name];
    }
    // The parameter types require a shape for each field.
    return read as T;
  };

/**
 * Wraps a callback that takes a list. An empty list may arrive as null or as an empty record. Null items are dropped.
 */
export const listed =
  <T>(take: Ok<T[]>): Ok<(T | null)[] | object | null> =>
  (list) =>
    take(Array.isArray(list) ? list.filter((one) => one !== null) : []);

/** Wraps a callback so that it gets a validated response. A response of another shape counts as a failure. */
export const reading =
  <T>(shape: Shape<T>, success: Ok<T>, fail: Fail): Ok<unknown> =>
  (answer, handle) => {
    const read = shape(answer);
    if (read === undefined) fail(502, { status: 502, code: -1 }, handle);
    else success(read, handle);
  };
