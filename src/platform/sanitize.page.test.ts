/*
 * Runs markup through sanitizeHtml and compares the resulting string with what may remain.
 * Forbidden elements either vanish with their content, as a script does, or leave their text, as
 * the div does.
 */
import { expect, test } from 'vitest';
import { sanitizeHtml } from './sanitize.ts';

test.each([
  ['<p>Ends <b class="x" onclick="alert(1)">soon</b><br>& late</p>', '<p>Ends <b>soon</b><br>&amp; late</p>'],
  ['<img src=x onerror=alert(1)>One<script>alert(1)</script><div>two</div>', 'Onetwo'],
  ['<a href="javascript:alert(1)">Terms</a>', 'Terms'],
  [
    '<a href="https://phone.example/?a=1&amp;b=2" style="x">Terms</a>',
    '<a href="https://phone.example/?a=1&amp;b=2" target="_blank" rel="noopener">Terms</a>',
  ],
  ['&lt;img src=x onerror=alert(1)&gt;', '&lt;img src=x onerror=alert(1)&gt;'],
])('of %s, only text, formatting and safe links remain', (markup, kept) => {
  expect(String(sanitizeHtml(markup))).toBe(kept);
});
