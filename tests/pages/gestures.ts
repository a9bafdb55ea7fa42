/*
 * Collects the gestures made on the page in `log`, which the last line puts on `window`. Each
 * direct child of the body that has an ID logs its drag events and native clicks, while the body
 * adds details such as positions. The elements `claimed`, `held` and `closing` also react to
 * gestures.
 */
import { type EventName, listen } from '../../src/platform/events.ts';
import { Drag } from '../../src/widgets/drag.ts';

const log: string[] = [];
const events: EventName[] = [
  'gc.drag.focus',
  'gc.drag.start',
  'gc.drag.hold',
  'gc.drag.blur',
  'gc.drag.end',
  'gc.drag.click',
  'gc.drag.wheel',
];

for (const element of document.querySelectorAll('body > [id]')) {
  for (const name of events)
    listen(element, name, () => log.push(`${element.id} ${name.slice('gc.drag.'.length)}`));
  element.addEventListener('click', () => log.push(`${element.id} native click`));
}
// Steps with a `dx` of 3 and 4 log `flung by 7`; an empty `mxy` logs nothing.
listen(document.body, 'gc.drag.end', ({ mxy }) => {
  if (mxy.length) log.push(`flung by ${mxy.reduce((sum, { dx }) => sum + dx, 0)}`);
});
listen(document.body, 'gc.drag.click', (at) => at && log.push(`tapped at ${at.x}, ${at.y}`));
listen(document.body, 'gc.drag.wheel', ({ x, y }) => log.push(`turned at ${x}, ${y}`));

for (const id of ['claimed', 'held']) {
  const element = document.getElementById(id) ?? document.body;
  listen(element, 'gc.drag.start', (press, event) => {
    event.stopPropagation();
    Object.assign(press, { handled: true, bubble: false });
  });
  if (id === 'held') listen(element, 'gc.drag.hold', (hold) => Object.assign(hold, { handled: true }));
}
const closing = document.getElementById('closing') ?? document.body;
listen(closing, 'gc.drag.click', () => closing.remove());

Drag.start();
Object.assign(window, { log });
