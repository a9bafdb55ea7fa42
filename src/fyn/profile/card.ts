import { dict, string, type TextKey } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { thePresence } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import type { GameError, GamesId } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { drawPublicBarn, showAlbum, showPastNames, showTeamProfile } from '../doors.ts';
import { LANDMARKS } from '../landmarks.ts';
import { theAccount } from '../models/account.ts';
import { type FriendlyDisplay, getFriendlyDisplay, theBlocks } from '../models/blocks.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { theFavoriteFarmers } from '../models/social.ts';
import { picture, setBackground } from '../pictures.ts';
import { processUserInput } from '../ui/controls/userInput.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { getDisplay, getTrophyLevel, userLevelBadge } from '../ui/players/names.ts';
import { fyn_portrait } from '../ui/players/portrait.ts';
import { clickableDisplay, renderEmptyProfile } from '../ui/players/tags.ts';
import { getTag } from '../ui/screen/ads.ts';
import { getYM } from '../ui/words/durations.ts';
import { numberWithCommas } from '../ui/words/formats.ts';
import { type Action, actionsOf, isRelationUnknown, type Menu, menusOf, type Player } from './cardActions.ts';
import { OPERATIONS } from './cardOperations.ts';
import './texts.ts';

interface CardOptions {
  userId: GamesId;
  layer: fyn_modal;
}

/** Pixels. Width and height of the requested photo. */
const PHOTO = 200;

/** The card of a player, with their details and the actions for them. */
export class PlayerCard extends Widget<CardOptions> {
  readonly player: Player = {
    userId: this.options.userId,
    isSelf: this.options.userId === theUser.userId,
    name: '',
  };
  /** True while the response to a rating is pending. */
  isRating = false;
  private readonly $head = make('header', 'cardHead');
  private readonly $name = make('button', 'title displayBox');
  private readonly $guild = make('button', 'guild');
  private readonly $badges = make('p', 'badges');
  private readonly $note = make('div', 'farmNote');
  private readonly $actions = make('div', 'cardActions');
  private readonly $menus = make('div', 'cardMenus');
  private readonly $barn = make('section', 'publicZedoDisplay');
  /** The current markup of each part. */
  private readonly shown = new Map<Element, string>();
  private actions: Action[] = [];
  private menus: Menu[] = [];
  private open: TextKey | undefined;

  protected override create(): void {
    super.create();
    const { userId } = this.player;
    const face = make('canvas');
    const album = make('button', 'face', face);
    album.ariaLabel = string('labelPhotos');
    const said = make('div', 'said', this.$name, this.$guild, this.$badges);
    this.$head.append(album, said);
    this.$barn.id = 'publicZedoDisplay';
    this.element.append(this.$head, this.$actions, this.$menus, this.$note, this.$barn);
    setBackground(this.$head, 'mahogany');
    fyn_portrait.on(face, { userId, size: PHOTO });
    this.listen('gc.drag.click', (_, { target }) => target instanceof Element && this.onTap(target));
    this.listen('fyn.team', () => this.draw(), window);
    this.draw();
    this.read();
    const ad = getTag('profilemodal');
    if (ad) this.element.append(ad);
  }

  close(): void {
    this.options.layer.close();
  }

  /** Loads the data that changes with a rating. */
  readFarmer(): void {
    theFarmerProfile.get(
      this.player.userId,
      this.whileAlive((farmer) =>
        getTrophyLevel(
          farmer,
          this.whileAlive((level) => this.updatePlayer({ farmer, level })),
        ),
      ),
    );
  }

  /** Sends all requests in parallel. Each part is drawn when its own response arrives. */
  private read(): void {
    const { userId, isSelf } = this.player;
    this.readProfile();
    this.readFarmer();
    theAccount.get(
      userId,
      this.whileAlive((farm) =>
        getFriendlyDisplay(userId, (player) => void drawPublicBarn(this.$barn, farm, nameOf(player))),
      ),
      this.whileAlive((error) => this.onFailure(error)),
    );
    if (isSelf || userId === CONFIG.catId) return this.updatePlayer({ online: true });
    thePresence.get(
      userId,
      this.whileAlive(({ online }) => this.updatePlayer({ online: online > 0 })),
    );
    this.loadRelationship();
    // A change that the player has just made may still be pending when they reopen the card.
    this.listen('fyn.favorites', () => this.loadRelationship(), window);
    this.listen('fyn.player', () => this.loadRelationship(), window);
  }

  /** Loads whether the player is a friend, a favourite, or blocked. */
  private loadRelationship(): void {
    const { userId } = this.player;
    const update = <K extends keyof Player>(key: K): ((value: Player[K]) => void) =>
      this.whileAlive((value) => this.updatePlayer({ [key]: value }));
    const [isFriend, canBlock, isFavorite] = [update('isFriend'), update('canBlock'), update('isFavorite')];
    theFriends.isFriend(theUser.userId, userId, isFriend);
    theBlocks.get(
      (blocks) => canBlock(!Object.hasOwn(blocks, userId)),
      () => canBlock(false),
    );
    theFavoriteFarmers.get(
      (favorites) => isFavorite(favorites.includes(userId)),
      () => {},
    );
  }

  private readProfile(): void {
    getFriendlyDisplay(
      this.player.userId,
      this.whileAlive((profile) => {
        const { guildId, pic, photoId } = profile;
        this.updatePlayer({ name: nameOf(profile), photoId: pic ? photoId : undefined });
        const found = this.whileAlive((team: Team) => this.updatePlayer({ team }));
        if (guildId) theGuilds.get(guildId, found, () => {});
      }),
    );
  }

  private onFailure({ name }: GameError): void {
    if (name !== 'UserNotFound') return;
    this.close();
    renderEmptyProfile();
  }

  updatePlayer(news: Partial<Player>): void {
    Object.assign(this.player, news);
    this.draw();
  }

  private draw(): void {
    const { player } = this;
    this.actions = actionsOf(player);
    this.menus = menusOf(player);
    this.options.layer.modal.ariaLabel = player.name || string('labelLoading');
    this.put(this.$name, player.name ? getDisplay(player.farmer ?? {}, player.name) : html`…`);
    this.put(this.$guild, teamLine(player));
    this.put(this.$badges, badges(player));
    this.put(this.$note, html`${player.farmer?.farmNote && processUserInput(player.farmer.farmNote)}`);
    this.put(this.$actions, html`${this.actions.map(actionButton)}`);
    this.put(this.$menus, html`${this.menus.map((menu) => menuMarkup(menu, menu.label === this.open))}`);
    this.$actions.classList.toggle('awaited', isRelationUnknown(player));
    this.$guild.classList.toggle('vipName', Boolean(player.team?.isVIP));
  }

  /** Redraws a part only if its content has changed, because the player may be tapping it. */
  private put(part: HTMLElement, content: Html): void {
    const markup = String(content).trim();
    if (this.shown.get(part) === markup) return;
    this.shown.set(part, markup);
    part.hidden = !markup;
    setContent(part, content);
  }

  private onTap(target: Element): void {
    const { userId, photoId, team } = this.player;
    const id = target.closest<HTMLElement>('[data-id]')?.dataset.id;
    if (id) this.act(id);
    else if (target.closest('.displayBox')) showPastNames(userId);
    else if (target.closest('.guild') && team) showTeamProfile({ guildId: team._id, showTabs: true });
    else if (target.closest('.face') && photoId) showAlbum(userId, photoId);
    else if (target.closest('.farmNote')) clickableDisplay(target);
  }

  private act(id: string): void {
    const menu = this.menus.find(({ label }) => label === id);
    if (menu) {
      this.open = this.open === menu.label ? undefined : menu.label;
      return this.draw();
    }
    const all = [...this.actions, ...this.menus.flatMap(({ options }) => options)];
    const action = all.find((one) => one.id === id);
    if (action) OPERATIONS[action.id](this);
  }
}

/** Shows the real name even if the player is blocked, so that the viewer knows whom they have blocked. */
const nameOf = ({ display, realName = display }: FriendlyDisplay): string => realName;

const teamLine = ({ team }: Player): Html =>
  html`${team && dict('teamLevel', html`<bdi>${team.name}</bdi>`, theGuilds.level(team.points))}`;

/** Pictures for the viewer's rating of this player. */
const RATINGS = new Map([
  [0, 'thumbsDown'],
  [1, 'thumbsUp'],
]);

function badges({ farmer, online, level }: Player): Html {
  const rating = farmer && RATINGS.get(farmer.farmerRating);
  return html`
    ${rating && picture(rating, 'thumb')}
    ${online !== undefined && html`<span class="badge ${online && 'ON'}"><i class="fi-power"></i> ${string(online ? 'labelON' : 'labelOFF')}</span>`}
    ${level !== undefined && userLevelBadge(level)}
    ${
      Boolean(farmer?.createTimeStamp) &&
      html`
      <span class="badge"><i class="fi-foot" role="img" aria-label="${string('labelVisits')}"></i> ${numberWithCommas(farmer?.farmViewCount ?? 0)}</span>
      <span class="badge">${getYM(farmer?.createTimeStamp ?? 0)}</span>`
    }`;
}

const actionButton = ({ id, label, icon, isChosen }: Action): Html => html`
  <button class="cardAction" data-id="${id}" ${isChosen !== undefined && html`aria-pressed="${String(isChosen)}"`}>
    <i class="fi-${icon}"></i> ${string(label)}
  </button>`;

const menuMarkup = ({ label, options }: Menu, isOpen: boolean): Html => html`
  <button class="button quiet more" data-id="${label}" aria-expanded="${String(isOpen)}">${string(label)} ▲</button>
  ${
    isOpen &&
    html`<div class="options">${options.map(
      ({ id, label }) => html`<button class="listRow" data-id="${id}">${string(label)}</button>`,
    )}</div>`
  }`;

/** Opens the card immediately with the known data. An open card of another player is replaced. */
export function showUserProfile(userId?: GamesId): void {
  const before = document.getElementById(LANDMARKS.playerCard);
  if (before) remove(before);
  if (!userId) return renderEmptyProfile();
  const card = make('div', 'modalContainer wide playerCard');
  showModal(card, { id: LANDMARKS.playerCard }, (layer) => PlayerCard.on(card, { userId, layer }));
}
