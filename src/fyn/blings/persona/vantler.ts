import type { ButtonArguments, Engine, Game, Point, Tween } from './engine.ts';

const PRESSED = 0.98;
const DURATION = 250;

/** Returns the sister game's extensions of an engine. */
export function vantler({ Button, Plugin }: Engine) {
  /** A button that shrinks a little while it is pressed. */
  class VButton extends Button {
    /** The original scale. Stored from the press until the button has recovered. */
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

  /** Adds such buttons to the game's factory. */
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
