import { GC } from '../../core/gc.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
import { settle } from '../../platform/promises.ts';

/** One sound, loaded in advance, and played by the phone app or by the browser. */
export class Audio {
  private mId = '';
  private context: AudioContext | undefined;
  private buffer: AudioBuffer | undefined;

  constructor(address: string, ready: (sound: Audio) => void, failure: (error: unknown) => void) {
    const done = (): void => ready(this);
    if (GC.native.ready) this.preload(address, done);
    else if (typeof AudioContext === 'undefined') done();
    else this.decode(address, done, failure);
  }

  /** Plays from the start, even if the sound is still playing. Does nothing if the sound is missing. */
  play(): void {
    if (this.mId) return GC.native.audio?.play(this.mId);
    if (!this.context || !this.buffer) return;
    const source = this.context.createBufferSource();
    source.buffer = this.buffer;
    source.connect(this.context.destination);
    source.start();
  }

  /** Loads the sound into the phone app's player. Without a player, the game has no sound. */
  private preload(address: string, done: () => void): void {
    const { audio } = GC.native;
    if (!audio) return done();
    this.mId = address.slice(address.lastIndexOf('/') + 1);
    const file = address.replace(/^\//, '');
    callExternal((answered) => audio.preloadFX(this.mId, file, answered(done), answered(done)), done);
  }

  private decode(address: string, done: () => void, failure: (error: unknown) => void): void {
    const context = new AudioContext();
    const decoded = fetch(address)
      .then((response) => response.arrayBuffer())
      .then((bytes) => context.decodeAudioData(bytes));
    const keep = (buffer: AudioBuffer): void => {
      Object.assign(this, { context, buffer });
      done();
    };
    settle(decoded, keep, failure);
  }
}
