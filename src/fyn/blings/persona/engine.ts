/**
 * The interface of a 2D engine that the sister game's plug-ins need. This game does not contain an engine, so a program
 * that uses the plug-ins has to provide one.
 */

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
  /** Contains all objects that belong to no other group. */
  world: Group;
  /** Creates objects for the stage. Plug-ins can add functions. */
  factory: { vbutton?: MakeButton };
  /** Changes values linearly, within the given milliseconds. If it is stopped, `done` does not run. */
  tween(values: Point, to: Point, duration: number, done: () => void): Tween;
}

export interface ButtonLook {
  /** The sprite sheet, and its frame for each state. */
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
