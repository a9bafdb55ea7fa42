/*
 * Checks in a real page when a slow screen gets covered and what keeps it uncovered. The tests use
 * real timers, so they wait for the transition's code to load and for its delays to pass.
 */
import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import '../../texts.ts';
import { showModal } from '../dialogs/modal.ts';
import { apiError } from './failures.ts';
import { mainArea, Screen } from './screen.ts';

/**
 * Stays on its loading panel until a test calls `show`, which makes it slow for as long as needed.
 */
class Slow extends Screen {
  show(): void {
    this.draw('Carrots');
  }
}

/**
 * A curtain that slides away stays in the document until it is removed, so one that is leaving
 * does not count.
 */
const isCovered = (): boolean => Boolean(document.querySelector('.transition:not(.leaving)'));
const covered = (): Promise<unknown> => vi.waitUntil(isCovered);

test('a slow screen opens behind a page transition, unless a dialog is open', async () => {
  stage();
  const slow = Slow.on(mainArea());
  await covered();
  slow.show();
  expect(isCovered()).toBe(false);

  Slow.on(mainArea());
  showModal(html`<p>News</p>`);
  // Longer than the 2000 milliseconds after which a loading screen is covered. By then the first
  // curtain is gone too, so the one match is the dialog.
  await new Promise((done) => setTimeout(done, 2500));
  expect(document.querySelectorAll('.transition, .modal-container')).toHaveLength(1);
});

test('a slow list does not cover the entry beside it', async () => {
  stage();
  Slow.on(mainArea()).element.after(make('div', 'screen entry', 'Which crop pays best?'));
  await new Promise((done) => setTimeout(done, 2500));
  expect(isCovered()).toBe(false);
});

test('a page transition hides neither an error notice nor the button that tries again later', async () => {
  stage();
  Slow.on(mainArea());
  await covered();
  apiError({ status: 500 }, () => {});
  const notice = await vi.waitUntil(() => document.querySelector<HTMLElement>('#notification.revealed'));
  // New dialogs ignore taps for a moment.
  await vi.waitUntil(() => notice.contains(document.elementFromPoint(innerWidth / 2, innerHeight / 2)));
  press(notice);
  expect(isCovered()).toBe(false);
  expect(document.querySelector('#wait button')).not.toBeNull();
});
