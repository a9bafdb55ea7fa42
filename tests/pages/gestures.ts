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

for (const element of document.querySelectorAll('button')) {
  for (const name of events)
    listen(element, name, () => log.push(`${element.id} ${name.slice('gc.drag.'.length)}`));
  element.addEventListener('click', () => log.push(`${element.id} native click`));
}
listen(document.body, 'gc.drag.end', ({ mxy }) => {
  if (mxy.length) log.push(`flung by ${mxy.reduce((sum, { dx }) => sum + dx, 0)}`);
});

for (const id of ['claimed', 'held']) {
  const element = document.getElementById(id) ?? document.body;
  listen(element, 'gc.drag.start', (press, event) => {
    event.stopPropagation();
    Object.assign(press, { handled: true, bubble: false });
  });
  if (id === 'held') listen(element, 'gc.drag.hold', (hold) => Object.assign(hold, { handled: true }));
}

Drag.start();
Object.assign(window, { log });
