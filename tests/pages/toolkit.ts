import { gameList, shellList } from '../../src/fyn/manifest.ts';
import '../../src/fyn/texts.ts';
import { confirm } from '../../src/fyn/ui/confirm.ts';
import { onClick } from '../../src/fyn/ui/modal.ts';
import { showNotification } from '../../src/fyn/ui/notification.ts';
import { getAssetImage } from '../../src/fyn/ui/pictures.ts';
import { smokeySimple } from '../../src/fyn/ui/toast.ts';
import { installWait } from '../../src/fyn/ui/waitLayer.ts';
import { make } from '../../src/platform/dom.ts';
import { resources } from '../../src/platform/images.ts';
import { html } from '../../src/platform/markup.ts';
import { Drag } from '../../src/widgets/drag.ts';
import { Wait } from '../../src/widgets/wait.ts';

/** Every dialog and widget of the toolkit, each behind a button. `?show=<name>` opens one at once. */
const EXHIBITS: Record<string, () => unknown> = {
  confirm: () =>
    confirm({
      title: 'Leave the farm?',
      body: 'Your carrots will be all right without you.',
      showVipPrompt: true,
    }),
  'confirm once': () =>
    confirm({ title: 'Sell 12 carrots?', image: getAssetImage('cowWarning'), dontShowAgainCB: () => {} }),
  notice: () =>
    showNotification({
      title: 'titleError',
      msg: 'errorNetwork',
      images: [html`<img src="${getAssetImage('cowWarning') ?? ''}" alt="">`],
    }),
  toast: () => smokeySimple('Your barn has room for three more stacks.'),
  wait: () => Wait.start(''),
};

for (const [key, address] of Object.entries({ ...gameList(), ...shellList() })) {
  resources.images[key] = address;
  resources.$images[key] = [address].flat().map((src) => Object.assign(new Image(), { src }));
}
Drag.start();
installWait();
const main = document.getElementById('main') ?? document.body;
for (const [name, show] of Object.entries(EXHIBITS)) {
  const button = make('button', 'button', name);
  onClick(button, show);
  main.append(button);
}
const wanted = new URLSearchParams(location.search).get('show');
if (wanted) EXHIBITS[wanted]?.();
