import type { ButtonArguments, Engine, Game, Point, Tween } from './engine.ts';

const PRESSED = 0.98;
const DURATION = 250;

/** The sister game's additions to an engine. */
export function vantler({ Button, Plugin }: Engine) {
  /** A button that gives way a little under the finger. */
  class VButton extends Button {
    /** How large it is at rest, from when it is pressed until it is so again. */
    private orgScale: Point | undefined;
    private tween: Tween | undefined;

    constructor(game: Game, ...[x, y, sprite, onClick, context, key]: ButtonArguments) {
      super(game, x, y, { sprite, over: key, out: key, down: key, up: key }, onClick, context);
      this.onDown(() => this.down());
      this.onUp(() => this.up());
    }

    private down(): void {
      this.tween?.stop();
      const { x, y } = this.orgScale ?? this.scale;
      this.orgScale = { x, y };
      this.scale = { x, y };
      this.resize({ x: PRESSED * x, y: PRESSED * y }, () => {});
    }

    private up(): void {
      this.tween?.stop();
      if (this.orgScale)
        this.resize(this.orgScale, () => {
          this.orgScale = undefined;
        });
    }

    private resize(to: Point, done: () => void): void {
      this.tween = this.game.tween(this.scale, to, DURATION, () => {
        this.tween = undefined;
        done();
      });
    }
  }

  /** Teaches the game to make such buttons. */
  class VantlerPlugin extends Plugin {
    constructor(game: Game, parent: unknown) {
      super(game, parent);
      game.factory.vbutton = (group = game.world, ...button) => {
        const made = new VButton(game, ...button);
        group.add(made);
        return made;
      };
    }
  }

  return { VButton, VantlerPlugin };
}
