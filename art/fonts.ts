const NT = '/gc/kp/static/nt/';
const latin = (family: string, weight: number): string =>
  `@fontsource/${family}/files/${family}-latin-${weight}-normal.woff`;

/** The typefaces by the addresses at which the game asks for them. */
export const FONTS: Record<string, string> = {
  [`${NT}londrinasolid-regular-webfont.woff`]: latin('londrina-solid', 400),
  [`${NT}MaidenOrange-webfont.woff`]: latin('maiden-orange', 400),
  [`${NT}architectsdaughter-webfont.woff`]: latin('architects-daughter', 400),
  [`${NT}YanoneKaffeesatz-Bold-webfont.woff`]: latin('yanone-kaffeesatz', 700),
  [`${NT}Bangers.woff`]: latin('bangers', 400),
  [`${NT}tiza-webfont.woff`]: latin('cabin-sketch', 400),
  [`${NT}oxygen-webfont.woff`]: latin('oxygen', 400),
  [`${NT}oxygen-bold-webfont.woff`]: latin('oxygen', 700),
  [`${NT}foundation-icons.woff`]: 'foundation-icons/foundation-icons.woff',
  [`${NT}Hacen Saudi Arabia XL.woff`]: '@fontsource/cairo/files/cairo-arabic-700-normal.woff',
  [`${NT}Hacen Saudi Arabia.woff`]: '@fontsource/cairo/files/cairo-arabic-400-normal.woff',
  '/fyn5/fonts/PassionOne-Regular.woff': latin('passion-one', 400),
};

/** Whose work is in the build, beside that of the game's own makers. */
export const LICENCES: Record<string, string> = {
  'Pictures and icons': './art/licences/mit.txt',
  'Londrina Solid': '@fontsource/londrina-solid/LICENSE',
  'Maiden Orange': '@fontsource/maiden-orange/LICENSE',
  'Architects Daughter': '@fontsource/architects-daughter/LICENSE',
  'Yanone Kaffeesatz': '@fontsource/yanone-kaffeesatz/LICENSE',
  Bangers: '@fontsource/bangers/LICENSE',
  'Cabin Sketch': '@fontsource/cabin-sketch/LICENSE',
  Oxygen: '@fontsource/oxygen/LICENSE',
  'Passion One': '@fontsource/passion-one/LICENSE',
  Cairo: '@fontsource/cairo/LICENSE',
};
