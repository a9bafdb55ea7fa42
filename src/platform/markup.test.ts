/*
 * Checks what `html` writes for hostile, nested and empty values.
 */
import { expect, test } from 'vitest';
import { html } from './markup.ts';

test('`html` escapes every value except other markup, and leaves out empty values', () => {
  const name = `<img src=x onerror="steal('key')">`;
  const row = html`<i title="${name}">${name}</i>`;
  expect(String(row)).not.toContain('<img');
  // An unescaped quote in `name` would close the attribute early, leaving `steal` right after it.
  expect(String(row)).not.toMatch(/title="[^"]*"[^>]/);
  expect(String(html`${[html`<b>`, 0, false, null, undefined]}`)).toBe('<b>0');
});
