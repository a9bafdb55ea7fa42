import { numeral } from '../../../core/language.ts';
import { string } from '../../../core/strings.ts';
import { make, partOf, partsOf, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { thePresence } from '../../../vod/caches/profiles.ts';
import { theUser } from '../../../vod/users.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { ActionReply, FarmerProfile, GamesId } from '../../api/records.ts';
import { CONFIG } from '../../config.ts';
import { showPastNames } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { LANDMARKS } from '../../landmarks.ts';
import { type Farm, theAccount } from '../../models/account.ts';
import { type FriendlyDisplay, getFriendlyDisplay } from '../../models/blocks.ts';
import { theFarmerProfile } from '../../models/farmers.ts';
import { isVIP } from '../../models/membership.ts';
import { setBackground } from '../../pictures.ts';
import { draftOf } from '../../ui/controls/drafts.ts';
import { fyn_tabs } from '../../ui/controls/tabs.ts';
import { processUserInput } from '../../ui/controls/userInput.ts';
import { type fyn_modal, showModal } from '../../ui/dialogs/modal.ts';
import { fyn_note } from '../../ui/dialogs/note.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { getDisplay, getTrophyLevel, type TrophyLevel, userLevelBadge } from '../../ui/players/names.ts';
import { portraitOf, showPortraits } from '../../ui/players/portrait.ts';
import { clickableDisplay } from '../../ui/players/tags.ts';
import { opening } from '../../ui/screen/opening.ts';
import { sendChange } from '../../ui/screen/sendChange.ts';
import { getYM } from '../../ui/words/durations.ts';
import { Comments } from './comments.ts';
import { showHelpers } from './helpers.ts';
import { Quests } from './quests.ts';
import { selectTheme } from './themes.ts';
import './texts.ts';

interface Owner {
  userId: GamesId;
  profile: FriendlyDisplay;
  farmer: FarmerProfile;
  level: TrophyLevel;
  isSelf: boolean;
}

/** Opens the details of a farm: its owner, the note on its sign, helpers, comments and quests. */
export function showSummary(userId: GamesId): void {
  const isSelf = userId === theUser.userId;
  const show = opening()((owner: Owner) =>
    showModal(summary(owner), { id: 'farmSummary' }, (layer) => bind(layer, owner)),
  );
  getFriendlyDisplay(userId, (profile) =>
    theFarmerProfile.get(userId, (farmer) =>
      getTrophyLevel(farmer, (level) => show({ userId, profile, farmer, level, isSelf })),
    ),
  );
}

const pencil = (id: string, label: string): Html =>
  html`<button class="pencil" id="${id}" aria-label="${label}"><i class="fi-pencil"></i></button>`;

/** Returns the note. An empty one, which only its owner sees, shows a hint. */
const noteOf = (note: string): Html =>
  note ? processUserInput(note) : html`<span class="noNote">${string('bodyNoNote')}</span>`;

const summary = ({ userId, profile, farmer, level, isSelf }: Owner): Html => html`
  <div class="modalContainer wide farmSummary">
    <header class="farmSignBox">
      ${portraitOf(userId)}
      <div>
        <button class="title profileDisplay">${getDisplay(farmer, profile.display)}</button>
        <p class="badges">
          <span class="badge status"></span>
          ${
            farmer.createTimeStamp > 0 &&
            html`
            ${userLevelBadge(level)}
            <span class="badge">${numeral(farmer.farmViewCount, 'labelFarmViews')}</span>
            <span class="badge">${getYM(farmer.createTimeStamp)}</span>`
          }
        </p>
      </div>
      ${isSelf && pencil('themeEdit', string('titleVipTheme'))}
    </header>
    <div class="farmNoteBox" ${!isSelf && !farmer.farmNote && 'hidden'}>
      <span class="farmNote">${noteOf(farmer.farmNote)}</span>
      ${isSelf && pencil('farmNoteEdit', string('labelFarmNote'))}
    </div>
    <div class="helpers" hidden></div>
    <div class="summaryTabs"></div>
    <div class="tabContainer"></div>
  </div>`;

function bind(layer: fyn_modal, owner: Owner): void {
  const { userId, isSelf } = owner;
  const { element } = layer;
  const parts = partsOf(element, 'farmSignBox', 'profileDisplay', 'farmNote', 'status', 'helpers');
  setBackground(parts.farmSignBox, 'wooden_sign');
  const dress = layer.whileAlive((farm: Farm) => {
    const { vipTheme } = farm;
    if (vipTheme && isVIP(farm)) setBackground(parts.farmSignBox, `vipThemes_${vipTheme}_farmSignRectangle`);
  });
  theAccount.get(userId, dress, () => {});
  showPortraits(element);
  onClick(parts.profileDisplay, () => showPastNames(userId));
  onClick(parts.farmNote, clickableDisplay);
  showPresence(layer, parts.status, owner);
  showHelpers(layer, parts.helpers, userId);
  if (isSelf) {
    const [note, theme] = [element.querySelector('#farmNoteEdit'), element.querySelector('#themeEdit')];
    if (note) onClick(note, () => editNote(layer, owner));
    if (theme) onClick(theme, () => selectTheme(layer));
  }
  if (userId !== CONFIG.catId) openTabs(element, owner);
}

function showPresence(layer: fyn_modal, place: HTMLElement, { userId, isSelf }: Owner): void {
  const tell = (online: boolean): void => {
    place.textContent = string(online ? 'labelON' : 'labelOFF');
    place.classList.toggle('ON', online);
  };
  if (isSelf || userId === CONFIG.catId) return tell(true);
  thePresence.get(
    userId,
    layer.whileAlive(({ online }) => tell(online > 0)),
  );
}

function openTabs(element: HTMLElement, { userId }: Owner): void {
  const tabs: { tabId: string; tabName: string }[] = [
    { tabId: LANDMARKS.comments, tabName: string('labelComments') },
  ];
  if (CONFIG.quests) tabs.push({ tabId: 'quests', tabName: string('labelQuests') });
  const place = partOf(element, 'tabContainer', HTMLElement);
  const control = fyn_tabs.on(partOf(element, 'summaryTabs', HTMLElement), { tabs });
  control.open.addListener(({ tab }) => {
    const pane = make('div', 'pane');
    pane.id = tab.tabId;
    setContent(place, pane);
    if (tab.tabId === 'quests') Quests.on(pane, { userId });
    else Comments.on(pane, { userId });
  });
  control.select(0);
}

/** Lets the owner edit the note that visitors see when they arrive. */
function editNote(layer: fyn_modal, owner: Owner): void {
  const { userId, farmer } = owner;
  const dialog = fyn_note.on(make('div'), {
    title: string('labelFarmNote'),
    draft: draftOf('sign'),
    text: farmer.farmNote,
    hint: string('bodyNoNote'),
  });
  dialog.submitted.addListener((text) => {
    const { onRefused: refused } = dialog.sending();
    sendChange<ActionReply & { content: string }>(
      dialog,
      (...callbacks) => fyn.api.postFarmNote(userId, text, ...callbacks),
      {
        onSuccess: ({ content }) => {
          dialog.close();
          theFarmerProfile.expire(userId);
          owner.farmer = { ...farmer, farmNote: content };
          setContent(partOf(layer.element, 'farmNote', HTMLElement), noteOf(content));
          smokeySimple(string('bodyFarmNoteUpdated'));
        },
        explainError: () => smokeySimple(string('bodyFarmNoteFailed')),
        onRefused: refused,
        // The response was lost. The player can simply save the note again.
        onLostResponse: () => {
          refused();
          theFarmerProfile.expire(userId);
        },
      },
    );
  });
}
