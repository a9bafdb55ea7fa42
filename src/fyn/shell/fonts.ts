import { each_a } from '../../core/flow.ts';
import { GC } from '../../core/gc.ts';
import { Utils } from '../../core/language.ts';
import { declareFont, loadFont } from '../../widgets/gcss.ts';
import { getUrlPrefix } from '../host.ts';

const NT = '/gc/kp/static/nt/';
const ARABIC = 'Hacen Saudi Arabia';

/** The game's typefaces: the file of each, and the file for Arabic letters. */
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

/** The characters that the Arabic typefaces lack: other letters, digits and punctuation. */
const LATIN = { unicodeRange: 'U+0-24F, U+2012-2044' };

export const FONT_COUNT = FONTS.length;

/** The first screen is readable without these typefaces, so it does not wait for them. */
const LATER = ['yanone', 'tiza', 'foundation-icons'];
/** No stylesheet of the game uses these typefaces. The browser loads them only if some text does. */
const ON_DEMAND = ['maiden', 'archit', 'bangers'];

/** Loads the typefaces. Calls back after each one, and at the end. */
export function loadFonts(advance: () => void, done: () => void): void {
  const arabic = Utils.languageId() === 'ar';
  if (arabic) {
    document.body.classList.add('arabic');
    document.documentElement.dir = 'rtl';
  }
  // The phone app contains no font files.
  const folder = GC.native.ready ? location.origin + NT : NT;
  each_a(
    FONTS,
    ([typeface, latin, other], end) => {
      const next = (): void => {
        advance();
        end();
      };
      if (isLoaded(typeface)) return next();
      const file = (arabic && other) || latin;
      const address = file.startsWith('/') ? getUrlPrefix() + file : folder + file;
      if ([...LATER, ...ON_DEMAND].includes(typeface)) {
        declareFont(typeface, address);
        next();
      } else loadFont(typeface, address, next);
      if (file !== latin) declareFont(typeface, folder + latin, LATIN);
      // Bold words within a text. There is no bold Arabic file: the browser thickens the letters of the next typeface.
      if (typeface === 'oxygenBold') declareFont('oxygen', folder + latin, { ...LATIN, weight: '700' });
    },
    () => done(),
  );
}

/**
 * Loads the remaining typefaces before a screen needs them. If one fails, the browser requests it again when a text
 * uses it.
 */
export function loadOtherFonts(): void {
  for (const font of document.fonts) if (LATER.includes(font.family)) font.load().catch(() => {});
}

/** An earlier startup on this page may have loaded it. */
const isLoaded = (typeface: string): boolean =>
  [...document.fonts].some(({ family, status }) => family === typeface && status !== 'error');
