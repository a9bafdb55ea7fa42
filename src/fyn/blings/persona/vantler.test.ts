/*
 * Checks the scale of a button from the plug-in's factory through presses and releases, without a
 * real engine or clock. `engine` remembers just the latest tween, `pass` moves it to a share of
 * its way, and the fake `Button` stores its listeners so that the test can call them by name. The
 * plug-in has to be constructed first, because its constructor puts `vbutton` into the factory.
 */
import { expect, test } from 'vitest';
import type { ButtonLook, Engine, EngineButton, Game, Point } from './engine.ts';
import { vantler } from './vantler.ts';

/** An engine whose time advances only when the test says so. */
function engine() {
  let running: { values: Point; from: Point; to: Point; done: () => void } | undefined;
  const onStage: EngineButton[] = [];
  const game: Game = {
    world: { add: (thing) => void onStage.push(thing) },
    factory: {},
    tween(values, to, _duration, done) {
      // `pass` writes into `values`, which is the button's own scale, so the start needs a copy to
      // stay fixed.
      const own = { values, from: { ...values }, to, done };
      running = own;
      return {
        stop: () => {
          // Stopping a tween that a later one has replaced must not end the later one.
          if (running === own) running = undefined;
        },
      };
    },
  };
  class Button implements EngineButton {
    scale = { x: 2, y: 1 };
    readonly listeners: Record<string, () => void> = {};
    readonly game: Game;
    readonly look: ButtonLook;
    constructor(
      owner: Game,
      _x: number,
      _y: number,
      look: ButtonLook,
      onClick: () => void,
      context: unknown,
    ) {
      this.game = owner;
      this.look = look;
      this.listeners.click = onClick.bind(context);
    }
    onDown(listener: () => void): void {
      this.listeners.down = listener;
    }
    onUp(listener: () => void): void {
      this.listeners.up = listener;
    }
  }
  const Plugin: Engine['Plugin'] = class {};
  const pass = (share: number): void => {
    if (!running) return;
    const { values, from, to, done } = running;
    for (const key of ['x', 'y'] as const) values[key] = from[key] + share * (to[key] - from[key]);
    if (share < 1) return;
    running = undefined;
    done();
  };
  return { game, onStage, pass, Button, Plugin };
}

test('a button always shrinks by the same amount, however it is tapped, and then recovers', () => {
  const { game, onStage, pass, Button, Plugin } = engine();
  const { VantlerPlugin } = vantler({ Button, Plugin });
  new VantlerPlugin(game, undefined);
  const clicked: unknown[] = [];
  const button = game.factory.vbutton?.(
    undefined,
    1,
    2,
    'sheet',
    function () {
      clicked.push(this);
    },
    'me',
    'play',
  );
  if (!(button instanceof Button)) throw new Error('It makes no button.');
  expect(onStage).toEqual([button]);
  expect(button.look).toEqual({ sprite: 'sheet', over: 'play', out: 'play', down: 'play', up: 'play' });
  button.listeners.click?.();
  expect(clicked).toEqual(['me']);
  const pressed = { x: 1.96, y: 0.98 };
  // The rows share one button, so each starts where the last ended. In the first, the second press
  // comes at 1.98 but shrinks from the stored 2 to 1.96; from 1.98 it would reach 1.9404.
  for (const [steps, scale] of [
    [['down', 0.5, 'down', 1], pressed],
    // The finger has left the button without an event.
    [['down', 1], pressed],
    [['up', 0.5, 'down', 1], pressed],
    [['up', 1], { x: 2, y: 1 }],
  ] as const) {
    for (const step of steps) typeof step === 'number' ? pass(step) : button.listeners[step]?.();
    expect(button.scale).toEqual(scale);
  }
});
