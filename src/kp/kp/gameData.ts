import type { Fail } from '../../core/http.ts';
import type { Path } from '../../core/path.ts';
import type { User } from '../user.ts';

/** Data from the server that a game needs before it starts. */
export class GameData<T = unknown> {
  readonly url: Path;
  readonly handler: (data: T) => void;

  constructor(url: Path, handler: (data: T) => void) {
    this.url = url;
    this.handler = handler;
  }

  get(user: User, success: () => void, fail: Fail): void {
    user.get<T>(
      this.url,
      (data) => {
        this.handler(data);
        success();
      },
      fail,
    );
  }
}
