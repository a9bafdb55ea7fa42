/** A sound of the game, by its key. The game is silent on all devices, so the methods do nothing. */
export class Media {
  readonly id: string;

  constructor(id: string) {
    this.id = id;
  }

  play(): void {}
  loop(): void {}
  stop(): void {}
  unload(): void {}
}
