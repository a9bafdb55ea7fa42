import { each } from '../../core/flow.ts';
import { Utils } from '../../core/language.ts';
import { loadFont } from '../../widgets/gcss.ts';
import { getUrlPrefix } from '../host.ts';

const NT = '/gc/kp/static/nt/';
const ARABIC = 'Hacen Saudi Arabia';

/** The game's typefaces: the file of each, and the one that knows Arabic letters. */
const FONTS: [typeface: string, file: string, arabic?: string][] = [
  ['londrina', 'londrinasolid-regular-webfont', `${ARABIC} XL`],
  ['maiden', 'MaidenOrange-webfont', `${ARABIC} XL`],
  ['archit', 'architectsdaughter-webfont'],
  ['yanone', 'YanoneKaffeesatz-Bold-webfont', `${ARABIC} XL`],
  ['bangers', 'Bangers'],
  ['tiza', 'tiza-webfont', `${ARABIC} XL`],
  ['oxygen', 'oxygen-webfont', ARABIC],
  ['oxygenBold', 'oxygen-bold-webfont', ARABIC],
  ['passionOne', '/fonts/PassionOne-Regular'],
  ['foundation-icons', 'foundation-icons'],
];

export const FONT_COUNT = FONTS.length;

/** Loads the typefaces one after the other, and tells before each. */
export function loadFonts(advance: () => void, done: () => void): void {
  const arabic = Utils.languageId() === 'ar';
  if (arabic) {
    document.body.classList.add('arabic');
    document.documentElement.dir = 'rtl';
  }
  each(
    FONTS,
    ([typeface, latin, other], next) => {
      advance();
      const file = (arabic && other) || latin;
      loadFont(typeface, file.startsWith('/') ? getUrlPrefix() + file : NT + file, () => next());
    },
    () => done(),
  );
}
