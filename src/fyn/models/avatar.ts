import { avatar, avatars } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';

type Sex = 0 | 1;

const FACE = 'nice';
const COLOR = '01';
const ID = /^([fm])-(\w+)-(\d+)$/;
const LETTERS = ['m', 'f'] as const;

const oneOf = <T>(list: readonly T[]): T | undefined => list[Math.floor(Math.random() * list.length)];

/**
 * The drawn picture of a player without a photo. Its id, such as "f-nice-01", contains the sex, the face and the
 * colour.
 */
export class Avatar {
  /** Available faces and colours, once loaded. */
  static Faces: string[] | undefined;
  static Colors: string[] | undefined;

  /** 1 is female. */
  sex: Sex = 1;
  face = FACE;
  color = COLOR;

  /** Loads the available faces and colours once. If that fails, there is only the default. */
  static load(ready: () => void): void {
    if (Avatar.Colors) return ready();
    const take = (faces: object = {}, colors: object = {}): void => {
      Avatar.Faces = namesOr(FACE, faces);
      Avatar.Colors = namesOr(COLOR, colors);
      ready();
    };
    avatars(
      User.instance,
      (parts) => take(parts?.faces_r, parts?.colors_r),
      () => take(),
    );
  }

  reset(sex: Sex = 1): this {
    return Object.assign(this, { sex, face: FACE, color: COLOR });
  }

  /** Returns the id, or that of the same avatar with another face or colour. */
  toString(face = this.face, color = this.color): string {
    return `${LETTERS[this.sex]}-${face}-${color}`;
  }

  toUrl(face?: string, color?: string): string {
    return avatar(User.instance, this.toString(face, color));
  }

  /** Reads an id. An invalid one leads to the default face. */
  fromString(id = '', sex?: Sex): this {
    const [, letter, face, color] = ID.exec(id) ?? [];
    if (!letter) return this.reset(sex);
    return Object.assign(this, { sex: letter === 'f' ? 1 : 0, face, color });
  }

  randomize(sex: Sex): this {
    const { Faces = [], Colors = [] } = Avatar;
    return Object.assign(this, { sex, face: oneOf(Faces) ?? FACE, color: oneOf(Colors) ?? COLOR });
  }
}

function namesOr(usual: string, record: object): string[] {
  const names = Object.keys(record);
  return names.length ? names : [usual];
}
