import { afterEach, expect, test, vi } from 'vitest';
import { reportNoResponse, reportResponse } from '../../../core/connection.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { fyn_pages, type PageEnded } from './pages.ts';

afterEach(() => setContent(document.body));

test('a list whose rows change while it loads shows each row once, and a failed page can be retried', async () => {
  const service = Array.from({ length: 25 }, (_, i) => `row ${i}`);
  const list = make('ul');
  Object.assign(list.style, { height: '100px', overflow: 'auto' });
  document.body.append(list);
  let works = true;
  const load = (offset: number, ended: PageEnded): void => {
    if (!works) return ended();
    for (const text of service.slice(offset, offset + 10)) {
      const row = make('li', 'row', text);
      row.style.height = '100px';
      pages.end.before(row);
    }
    ended(offset + 10 < service.length);
  };
  const pages = fyn_pages.on(list, { size: 10, load });
  const rows = (): HTMLElement[] => [...list.querySelectorAll<HTMLElement>('.row')];
  const toTheEnd = (): void => list.scrollTo(0, list.scrollHeight);
  await vi.waitFor(() => expect(rows()).toHaveLength(10));

  for (const row of rows().slice(0, 2)) {
    service.shift();
    remove(row);
    pages.onRowRemoved();
  }
  works = false;
  toTheEnd();
  const retry = await vi.waitUntil(() => pages.end.querySelector('button'));
  works = true;
  raise(retry, 'gc.drag.click');
  await vi.waitFor(() => expect(rows().length).toBeGreaterThan(8));
  toTheEnd();
  await vi.waitFor(() => expect(rows().map(({ textContent }) => textContent)).toEqual(service));
  expect(pages.end.textContent).toBe('');
});

test('a restarted list ignores earlier responses, and shows no row twice', async () => {
  const list = make('ul');
  Object.assign(list.style, { height: '500px', overflow: 'auto' });
  document.body.append(list);
  const asked: PageEnded[] = [];
  const pages = fyn_pages.on(list, { size: 3, load: (_, ended) => void asked.push(ended) });
  const rows = (...names: string[]): HTMLElement[] =>
    names.map((name) => Object.assign(make('li', 'row', name), { id: name }));
  const shown = (): string[] => [...list.querySelectorAll('.row')].map(({ id }) => id);
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  pages.restart();
  asked[1]?.(true, rows('corn', 'fern', 'moss'));
  asked[0]?.(true, rows('old'));
  await vi.waitFor(() => expect(asked).toHaveLength(3));
  asked[2]?.(false, rows('moss', 'reed'));
  expect(shown()).toEqual(['corn', 'fern', 'moss', 'reed']);
});

test('a page that failed with the connection loads again by itself when the connection is back', async () => {
  const list = make('ul');
  document.body.append(list);
  const asked: PageEnded[] = [];
  fyn_pages.on(list, { size: 3, load: (_, ended) => void asked.push(ended) });
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  reportNoResponse();
  asked[0]?.();
  expect(list.querySelector('button')).not.toBeNull();
  reportResponse();
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  expect(list.querySelector('button')).toBeNull();
});
