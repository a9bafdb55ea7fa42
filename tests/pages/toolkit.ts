/*
 * Builds a page on which the toolkit's dialogs and widgets can be opened one by one. `EXHIBITS`
 * maps names to functions, and the end of the code turns each entry into a button or calls the one
 * that `?show` names. Before that, the top-level code waits for translations, fonts and pictures
 * and fills the emote tables, because the exhibits draw from this shared state. The order
 * therefore matters: an exhibit may open as soon as the last line runs.
 */
import { now } from '../../src/core/clock.ts';
import { Utils } from '../../src/core/language.ts';
import { translate } from '../../src/core/strings.ts';
import { fyn } from '../../src/fyn/fyn.ts';
import { type Emote, emotes } from '../../src/fyn/models/emotes.ts';
import type { Item } from '../../src/fyn/models/items.ts';
import { gameList, shellList } from '../../src/fyn/pictureList.ts';
import { styleAlert } from '../../src/fyn/shell/dialogs.ts';
import { loadFonts } from '../../src/fyn/shell/fonts.ts';
import '../../src/fyn/texts.ts';
import { getAssetImage, getImageUrl } from '../../src/fyn/pictures.ts';
import { basicEmoteSpriteData } from '../../src/fyn/ui/controls/basicEmotes.ts';
import { fyn_btnGroup } from '../../src/fyn/ui/controls/buttonGroup.ts';
import { fyn_bluebtn, fyn_button, fyn_greenbtn } from '../../src/fyn/ui/controls/buttons.ts';
import { fyn_chatfooter } from '../../src/fyn/ui/controls/chatFooter.ts';
import { fyn_countdown } from '../../src/fyn/ui/controls/countdown.ts';
import { showEmotes } from '../../src/fyn/ui/controls/emotePicker.ts';
import { fyn_status } from '../../src/fyn/ui/controls/farmStatus.ts';
import { fyn_incrementer } from '../../src/fyn/ui/controls/incrementer.ts';
import { wonItem } from '../../src/fyn/ui/controls/itemImage.ts';
import { fyn_switch } from '../../src/fyn/ui/controls/switch.ts';
import { fyn_tabs } from '../../src/fyn/ui/controls/tabs.ts';
import { processUserInput } from '../../src/fyn/ui/controls/userInput.ts';
import { ask } from '../../src/fyn/ui/dialogs/ask.ts';
import { chooseItem } from '../../src/fyn/ui/dialogs/chooseItem.ts';
import { confirm } from '../../src/fyn/ui/dialogs/confirm.ts';
import { fyn_dialog } from '../../src/fyn/ui/dialogs/dialog.ts';
import { Info } from '../../src/fyn/ui/dialogs/info.ts';
import { smokeyItem } from '../../src/fyn/ui/dialogs/itemToast.ts';
import { fyn_motd } from '../../src/fyn/ui/dialogs/motd.ts';
import { showNotification } from '../../src/fyn/ui/dialogs/notification.ts';
import { fyn_qtySelector } from '../../src/fyn/ui/dialogs/qtySelector.ts';
import { rise } from '../../src/fyn/ui/dialogs/receivedItem.ts';
import { fyn_report } from '../../src/fyn/ui/dialogs/report.ts';
import { fyn_userInput } from '../../src/fyn/ui/dialogs/textDialog.ts';
import { smokeySimple } from '../../src/fyn/ui/dialogs/toast.ts';
import { moneyMarkup } from '../../src/fyn/ui/money/price.ts';
import { apiError, showError } from '../../src/fyn/ui/screen/failures.ts';
import { startPageTransition } from '../../src/fyn/ui/screen/pageTransition.ts';
import { getTemplate } from '../../src/fyn/ui/screen/templates.ts';
import { installWait } from '../../src/fyn/ui/screen/waitLayer.ts';
import { baseList } from '../../src/kp/pictures.ts';
import { make, setContent } from '../../src/platform/dom.ts';
import { image, resources } from '../../src/platform/images.ts';
import { html } from '../../src/platform/markup.ts';
import { Drag } from '../../src/widgets/drag.ts';
import { onClick } from '../../src/widgets/taps.ts';
import { Wait } from '../../src/widgets/wait.ts';
import { exhibits as figures } from './figures.ts';

const main = document.getElementById('main') ?? document.body;
const itemImgUrl = getImageUrl({ icon: 'Corn' });
/**
 * Several exhibits spread this item and add or override fields, so a change here shows in all of
 * them.
 */
const corn = { itemId: 1, itemDisplayName: 'Corn', itemImgUrl };
/**
 * Each entry shows another variation: a count, a long name with a mark and a price, an unavailable
 * item, and a rarity with a note. `as const` keeps literals such as `'vc'` and `'Epic'` from
 * widening to `string`.
 */
const choices = [
  { ...corn, count: 12, isFriend: 1 },
  {
    ...corn,
    itemDisplayName: 'A pumpkin with quite a long name',
    mark: 'Sale',
    cost: { payType: 'vc', amount: 1250 },
  },
  { ...corn, itemDisplayName: 'Locked corn', unavailable: 'From level 20' },
  { ...corn, itemDisplayName: 'Heirloom', rarity: 'Epic', note: 'From your barn' },
] as const;
/**
 * The name is also the ID, so two tabs with the same name would share one.
 */
const TABS = ['Everything', 'Seeds', 'A long word'].map((tabName) => ({ tabId: tabName, tabName }));

/** All dialogs and widgets of the toolkit, each with a button that opens it. `?show=<name>` opens one immediately. */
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
      title: 'titleRareItem',
      msg: html`3 Corn`,
      images: wonItem({ ...corn, isFriend: 1, rarity: 'Rare' }),
      class: 'rare',
    }),
  'failed load': () => apiError({ status: 500 }, () => {}),
  'unknown farmer': () => apiError({ name: 'UserNotFound' }),
  error: () => showError('ItemList', { status: 500 }, () => {}),
  toast: () => smokeySimple('Your barn has room for three more stacks.'),
  'toast with a picture': () => smokeyItem(corn, '12 Corn'),
  wait: () => Wait.start(''),
  curtain: () => startPageTransition(),
  'start question': () => ask({ title: 'Go on?', text: 'The game has a new version.' }, () => {}),
  information: () => Info.start('Fee', 'A listing costs 15 credits.'),
  // The new `div` is not added to the page here; that is left to the dialog. The same goes for the
  // other exhibits that call `on(make('div'), …)`.
  dialog: () =>
    fyn_dialog.on(make('div'), {
      title: 'A dialog with quite a long title',
      content: html`<p>What it has to say.</p>`,
      buttons: [
        { id: 'yes', text: 'Let us go' },
        { id: 'no', text: 'Not now', quiet: true },
      ],
    }),
  'how many': () =>
    fyn_qtySelector.on(make('div'), { title: 'Corn', count: 12, sellPrice: 150, action: 'buttonUse' }),
  report: () =>
    fyn_report.on(make('div'), {
      title: 'Report',
      image: itemImgUrl,
      description: 'Corn',
      message: 'What is wrong with this listing?',
      options: [
        { id: 'item', label: 'This item should not be sold here at all' },
        { id: 'money', label: 'The price is a joke' },
      ],
    }),
  'one line': () => fyn_motd.on(make('div')),
  answer: () =>
    fyn_userInput.on(make('div'), {
      title: 'Your answer',
      message: html`<b>Moss</b> ${processUserInput('Lovely farm! :smile: @Fern')}`,
      defaultText: 'Say something nice',
    }),
  // The input only gives the picker a target, and is not added to the page here.
  emotes: () => showEmotes(make('input')),
  'choose an item': () =>
    chooseItem(
      {
        id: 'itemList',
        title: 'Your trophies',
        hint: 'Which one shall we show?',
        choices: Array.from({ length: 5 }, () => choices).flat(),
        empty: '',
        search: true,
      },
      () => {},
    ),
  'nothing to choose': () =>
    chooseItem({ id: 'itemList', title: 'Your trophies', choices: [], empty: 'None yet.' }, () => {}),
  'rising note': () => rise('+3 Corn', main.children[9] ?? main),
  controls: showControls,
  templates: showTemplates,
  ...figures,
  // Widgets that only other games of this family use. They are in the files next to this one.
  ...Object.fromEntries(
    Object.values(
      import.meta.glob<Record<string, () => unknown>>('./family/*.ts', { eager: true, import: 'exhibits' }),
    ).flatMap(Object.entries<() => unknown>),
  ),
};

/**
 * Fills `main` with live examples of the controls. They take the place of the exhibit buttons, and
 * nothing brings those back except loading the page again.
 */
function showControls(): void {
  // The element is added to the page before it is returned, so each widget is built on an attached
  // element, and the order of the calls is the order on the page.
  const place = (): HTMLElement => {
    const element = make('div');
    main.append(element);
    return element;
  };
  // The switch and the three kinds of buttons are built on a real `button` element instead of a
  // `div`.
  const button = (): HTMLElement => {
    const element = make('button');
    main.append(element);
    return element;
  };
  setContent(main);
  fyn_tabs.on(place(), { tabs: TABS }).select(0);
  // `map` passes the index as its second argument, so `btnData` is 0, 1 and 2, and the value 1
  // stands for `7 days`.
  fyn_btnGroup.on(place(), {
    btnList: ['1 day', '7 days', '14 days'].map((label, btnData) => ({ label, btnData })),
    value: 1,
  });
  fyn_incrementer.on(place(), { value: 3, minimum: 1, maximum: 12 });
  fyn_switch.on(button(), { on: true });
  fyn_button.on(button(), { text: 'Go on' });
  fyn_bluebtn.on(button(), { text: 'Accept' });
  fyn_greenbtn.on(button(), { text: 'Fish now' });
  // The end is relative to the current time, so the countdown has time left whenever the page is
  // opened.
  fyn_countdown.on(place(), { title: 'The contest ends in', endsIn: now() + 100_000_000 });
  fyn_status.on(place(), { status: { farmStatus: 'good', emptyPlot: 1, helpCounts: 4 } });
  // The same amount is drawn for each type of money, which makes their looks easy to compare.
  for (const type of ['bbs', 'vc', 'fc', 'credits', 'pp'])
    place().append(make('p', '', moneyMarkup(type, 12_500)));
  // One sentence covers a mention, a `#` tag and an emote. The emote tables are filled further
  // down, but before any exhibit can be opened.
  place().append(make('p', '', processUserInput('Hello @Fern, I have #Corn_Sweet_Corn :smile: for you')));
  fyn_chatfooter.on(place(), { defaultText: 'Say something' });
}

/** Shows the templates that programs look up by name. */
function showTemplates(): void {
  // The cast hides from the compiler that `corn` lacks some fields of `Item`. A template that
  // reads one of them gets undefined.
  const item = { ...corn, isFriend: 1 } as Item;
  // All templates are rendered before `main` is touched. If one of them throws, the exhibit
  // buttons are still there.
  const drawn = [
    getTemplate('money')({ vcPrice: 90, oldVcPrice: 120, buyPrice: 5000 }),
    getTemplate('money')({ vcPrice: 12, cropCoin: 1 }),
    getTemplate('xp')({ xp: 40 }),
    getTemplate('progress')({ percent: 60, progress: '3 of 5' }),
    getTemplate('itemImage')(item),
    getTemplate('userDisplay')({ display: 'Fern', isVIP: true, isFYNDay: true }),
    getTemplate('userLevelBadge')(12),
    getTemplate('userBadge')('2026'),
    getTemplate('userInput')({ msg: 'Lovely farm! :smile:' }),
    getTemplate('chatItems')([
      { item, text: 'x3' },
      { item, text: 'Corn x1' },
    ]),
    getTemplate('chatShoutout')('Who has a carrot for me?'),
    getTemplate('farmBuyItemPrompt')({ btnLabel: 'Buy for 5' }),
  ];
  setContent(main, ...drawn.map((one) => make('div', 'card imageWrap', one)));
}

const language = Utils.languageId();
// `Promise.all` keeps the order of the names, so `translate` gets the `fyn` dictionary first,
// whichever arrives first. For the language `de`, the first address ends in `fyn.de.json`. If a
// request is rejected or a body is not JSON, the module stops here and the page gets no buttons.
if (language !== 'en')
  translate(
    ...(await Promise.all(
      ['fyn', 'items'].map(async (name) =>
        (await fetch(`/services/dictionaries/${name}.${language}.json`)).json(),
      ),
    )),
  );
// Only the second callback ends the wait. As long as `loadFonts` has not called it, nothing below
// runs.
await new Promise<void>((done) => loadFonts(() => {}, done));
// Where lists share a key, the later spread wins: the shell's over the game's, and the game's over
// the base list. `invite` is set once more at the end, so that the base list's picture is used.
for (const [key, address] of Object.entries({
  ...baseList(),
  ...gameList(),
  ...shellList(),
  fyn_logo: '/fyn5/img/fyn_logo.png',
  // The lists use this key for different pictures.
  invite: baseList().invite ?? '',
})) {
  resources.images[key] = address;
  // `flat` treats a single address and a list of addresses alike: `'a.png'` becomes `['a.png']`,
  // and `['a.png', 'b.png']` stays as it is. So `$images` holds arrays here, even for one picture.
  // Setting `src` starts the download.
  resources.$images[key] = [address].flat().map((src) => Object.assign(new Image(), { src }));
}
// Every game of this family has loaded these pictures at its start, so widgets draw them immediately.
await Promise.allSettled(Object.keys(baseList()).map((key) => image(key)?.decode()));
// The ID is the position among the frames, so inserting a frame shifts the IDs after it. If
// `smile.png` is at index 4, its emote has the ID 4, the key `smile` and the alias `:smile:`.
emotes.basic = Object.keys(basicEmoteSpriteData.frames).map((file, id): Emote => {
  const key = file.replace('.png', '');
  return { id, key, icon: key, alias: `:${key}:`, premium: false };
});
// Only the keys of the map are in lower case; the emotes keep their alias as written. A lookup has
// to convert its text first.
emotes.all = new Map(emotes.basic.map((emote) => [emote.alias.toLowerCase(), emote]));
// Because of the capturing group, `split` keeps the aliases: `Hi :smile: you` becomes `Hi `,
// `:smile:` and ` you`.
emotes.pattern = /(:[\w-]+:)/;
fyn.user.cropCoins = 100;
Drag.start();
// The alert styles and the wait layer have to be ready before the end of the module, where `?show`
// can open an exhibit without a click.
styleAlert();
installWait();
document.getElementById('FYN')?.style.setProperty('visibility', 'visible');
// The buttons follow the order of the keys. If a figure or a family widget reuses a name from
// above, its function replaces the earlier one but keeps that one's place.
for (const [name, show] of Object.entries(EXHIBITS)) {
  const button = make('button', 'button', name);
  onClick(button, show);
  main.append(button);
}
/**
 * The value is the text of the button, with spaces encoded: `?show=how+many` opens `how many`. A
 * misspelled name opens nothing, and the buttons remain usable.
 */
const wanted = new URLSearchParams(location.search).get('show');
if (wanted) EXHIBITS[wanted]?.();
