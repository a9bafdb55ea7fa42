import { string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { getAssetImage } from '../pictures.ts';

/** The two kinds of money that goods are auctioned for, as the buttons show them that choose one. */
export const barnBucks = (): Html => coin('icon_barnbucks', string('labelBarnBucks'));
export const credits = (): Html => coin('icon_credits', string('labelCredits'));

const coin = (key: string, name: string): Html =>
  html`<img class="icon" src="${getAssetImage(key) ?? ''}" alt="${name}">`;
