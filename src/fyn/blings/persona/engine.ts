/** What the sister game's helpers ask of a 2D engine. None comes with this game: whoever brings one fits it to this. */

export interface Point {
  x: number;
  y: number;
}

export interface Tween {
  stop(): void;
}

export interface Group {
  add(thing: EngineButton): void;
}

export interface Game {
  /** Holds whatever belongs to no other group. */
  world: Group;
  /** Makes things for the stage. Plug-ins teach it more. */
  factory: { vbutton?: MakeButton };
  /** Changes values evenly, in so many milliseconds. One that is stopped calls nobody. */
  tween(values: Point, to: Point, duration: number, done: () => void): Tween;
}

export interface ButtonLook {
  /** The sheet of pictures, and the one of them that a state shows. */
  sprite: string;
  over: string;
  out: string;
  down: string;
  up: string;
}

export interface EngineButton {
  readonly game: Game;
  scale: Point;
  onDown(listener: () => void): void;
  onUp(listener: () => void): void;
}

type Click = (this: unknown) => void;
export type ButtonArguments = [
  x: number,
  y: number,
  sprite: string,
  onClick: Click,
  context: unknown,
  key: string,
];
export type MakeButton = (group: Group | undefined, ...button: ButtonArguments) => EngineButton;

export interface Engine {
  Button: new (
    game: Game,
    x: number,
    y: number,
    look: ButtonLook,
    onClick: Click,
    context: unknown,
  ) => EngineButton;
  Plugin: new (game: Game, parent: unknown) => object;
}
