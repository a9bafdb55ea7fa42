import { expect, test } from 'vitest';
import { Http, type RequestHandle } from './http.ts';
import { path } from './path.ts';

class Recorder extends Http {
  sent: unknown[] = [];

  override request(...args: unknown[]): RequestHandle {
    this.sent = args;
    return { abort: () => {}, header: () => null };
  }
}

test('headers are optional, and an undefined body still counts as an argument', () => {
  const http = new Recorder();
  const [ok, no] = [() => {}, () => {}];
  http.get(path`/a`, ok, no);
  expect(http.sent).toEqual(['GET', '/a', undefined, undefined, ok, no]);
  http.del(path`/a`, { h: 1 }, ok, no);
  expect(http.sent).toEqual(['DELETE', '/a', { h: 1 }, undefined, ok, no]);
  http.post(path`/a`, undefined, ok, no);
  expect(http.sent).toEqual(['POST', '/a', undefined, undefined, ok, no]);
  http.put(path`/a`, { h: 1 }, 'body', ok, no);
  expect(http.sent).toEqual(['PUT', '/a', { h: 1 }, 'body', ok, no]);
});

test('text is escaped in the format that the server reads', () => {
  expect(new Recorder().escape('a+b c/d@é…')).toBe('a%2bb%20c/d@%E9%u2026');
});
