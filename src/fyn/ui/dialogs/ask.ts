import { files } from '../../../platform/address.ts';
import { make } from '../../../platform/dom.ts';
import { image, imageAt, resources } from '../../../platform/images.ts';
import { shellList } from '../../pictureList.ts';
import { type FynConfirmOptions, fyn_confirm } from './popup.ts';

/** Asks the player a question. Works even before the startup has loaded the pictures of the dialog. */
export function ask(
  options: Partial<FynConfirmOptions>,
  yes: () => void,
  close: () => void = () => {},
): HTMLElement {
  loadPictures();
  const dialog = fyn_confirm.on(make('div'), options);
  dialog.agreed.addListener(yes);
  dialog.closed.addListener(close);
  return dialog.element;
}

const PICTURES = ['buttonSide', 'buttonMid', '_buttonSide', '_buttonMid', 'xclose', 'tileModal'];

function loadPictures(): void {
  const paths = shellList();
  for (const key of PICTURES.filter((name) => !image(name))) {
    const address = files.staticUrl(String(paths[key]));
    resources.images[key] = address;
    resources.$images[key] = imageAt(address);
  }
}
