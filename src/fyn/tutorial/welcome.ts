import { string } from '../../core/strings.ts';
import { make, partsOf, remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { html } from '../../platform/markup.ts';
import { theDisplays, theProfiles, validateDisplay } from '../../vod/caches/profiles.ts';
import type { Profile } from '../../vod/records.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { isBusy, showBusy } from '../../widgets/busy.ts';
import { type FullscreenOptions, gc_fullscreen } from '../../widgets/layer.ts';
import { onClick } from '../../widgets/taps.ts';
import { fyn } from '../fyn.ts';
import { Avatar } from '../models/avatar.ts';
import { getAssetImage, picture } from '../pictures.ts';
import { fyn_btnGroup } from '../ui/controls/buttonGroup.ts';
import { fyn_textbox } from '../ui/controls/fields.ts';
import { hideToast, smokeySimple } from '../ui/dialogs/toast.ts';
import { fyn_portrait } from '../ui/players/portrait.ts';
import { fyn_uploader } from '../ui/players/uploader.ts';
import { onError } from '../ui/screen/failures.ts';
import { whileThere } from '../ui/screen/opening.ts';
import './texts.ts';

interface WelcomeOptions extends FullscreenOptions {
  profile: Profile;
  /** Players from the games portal are asked by another guide. */
  isPortal: boolean;
  done: () => void;
}

const ID = 'tutorialWelcome';
/** Pixels. Width and height of the requested photo. */
const PHOTO = 200;

/** Returns a name from an email address if it is valid: "anna smith" for anna.smith@farm.example. */
const nameOf = (email = ''): string => validateDisplay(email.replace(/@.*/, '').replace(/[.+]+/g, ' ')) ?? '';

const hasPhoto = ({ pic, photoId }: Profile): boolean => pic === 1 && Boolean(photoId);

/** Lets a new player choose a name and a picture. The form keeps its values until the server has accepted them. */
class fyn_welcome extends gc_fullscreen<WelcomeOptions> {
  static override defaults = { ...gc_fullscreen.defaults, scroll: true };
  private readonly avatar = new Avatar();
  private readonly portrait = make('canvas', 'profilePic');
  private readonly name = this.nameField();
  private readonly sex = this.sexButtons();
  /** What others will see: the player's photo or avatar. */
  private face: Profile = {};

  protected override create(): void {
    const { element, avatar, portrait, name, sex } = this;
    const { profile, isPortal } = this.options;
    element.id = ID;
    element.classList.add('dialogContainer', ID);
    element.ariaLabel = string('titleDisplay');
    element.append(...make('div', '', markup(isPortal ? 'mike_melons' : 'splashDov')).childNodes);
    const { welcomeBox, upload, named, gender, startGame, later } = partsOf(
      element,
      'welcomeBox',
      'upload',
      'named',
      'gender',
      'startGame',
      'later',
    );
    welcomeBox.style.borderImageSource = `url("${getAssetImage('welcome_board_bg') ?? ''}")`;
    named.prepend(name.element);
    gender.append(sex.element);
    upload.prepend(portrait);
    super.create();

    if (profile.avatarId) avatar.fromString(profile.avatarId, sex.selectedVal());
    else avatar.randomize(sex.selectedVal() ?? 1);
    this.face = hasPhoto(profile) ? profile : { avatarId: String(avatar) };
    fyn_portrait.on(portrait, { photo: this.face, size: PHOTO });
    fyn_uploader.on(upload).refresh.addListener((mine) => this.setFace(mine));
    onClick(startGame, () => this.save());
    onClick(later, () => this.finish());
  }

  /**
   * Suggests a name from the email address if there is none yet. A name that the player has already chosen is locked.
   */
  private nameField(): fyn_textbox {
    const { display = '', _empty, auto } = this.options.profile;
    const field = fyn_textbox.on(make('label'), {
      label: string('labelName'),
      text: _empty ? nameOf(theUser.get().email) : display,
      target: () => this.save(),
    });
    if (!_empty && auto === 0) field.lock();
    return field;
  }

  private sexButtons(): fyn_btnGroup<0 | 1> {
    const Sexes = fyn_btnGroup<0 | 1>;
    const buttons = Sexes.on(make('div', 'genderBtns'), {
      value: this.options.profile.sex === 0 ? 0 : 1,
      btnList: [
        { label: html`<i class="fi-female-symbol"></i> ${string('labelFemale')}`, btnData: 1 },
        { label: html`<i class="fi-male-symbol"></i> ${string('labelMale')}`, btnData: 0 },
      ],
    });
    buttons.changed.addListener((sex) => {
      if (hasPhoto(this.face)) return;
      this.avatar.sex = sex;
      this.setFace({ ...this.face, avatarId: String(this.avatar) });
    });
    return buttons;
  }

  private setFace(face: Profile): void {
    this.face = face;
    if (!hasPhoto(face)) this.avatar.fromString(face.avatarId);
    fyn_portrait.of(this.portrait)?.setOptions({ photo: face });
  }

  /** Returns the values to save. A name or an avatar is left out if the server already has it. */
  private changes(): Profile {
    const { profile } = this.options;
    const display = this.name.text().trim();
    const avatarId = String(this.avatar);
    return {
      sex: this.sex.selectedVal(),
      ...((profile._empty || display !== profile.display) && { display }),
      ...(avatarId !== profile.avatarId && { avatarId }),
      ...(this.face.pic === 0 && { pic: 0 }),
    };
  }

  private save(): void {
    if (isBusy(this)) return;
    const { userId } = theUser;
    const settled = showBusy(this);
    setProfile(
      User.instance,
      this.changes(),
      (saved) => {
        settled();
        hideToast();
        keepPhoto(userId, saved, this.face);
        raise(window, 'fyn.player', userId);
        fyn.currentFarm?.refresh();
        this.finish();
      },
      (status, error) => {
        settled();
        this.name.element.classList.toggle('highlight', status === 400 || status === 409);
        if (status === 400) smokeySimple(string('labelInvalidName'));
        else if (status === 409) smokeySimple(string('labelNameTaken'));
        else {
          onError('Profile')(status, error);
          // If the server fails, the player can skip the form and start playing.
          partsOf(this.element, 'later').later.hidden = false;
        }
      },
    );
  }

  private finish(): void {
    remove(this.element);
    this.options.done();
  }
}

/** The server's response does not contain a photo that still awaits approval. */
function keepPhoto(userId: string, saved: Profile, { pic, photoId }: Profile): void {
  if (pic !== 1 || !photoId || (saved.pic && saved.photoId)) return;
  for (const cache of [theProfiles, theDisplays]) cache.set(userId, { ...saved, pic, photoId }).save();
}

const markup = (guide: string) => html`
  <div class="column">
    <div class="guided">
      ${picture(guide, 'mascot')}
      <div class="speech"><h2 class="subject">${string('titleDisplay')}</h2><p>${string('bodyIntroGame')}</p></div>
    </div>
    <div class="welcomeBox">
      <div class="looks">
        <button class="upload" aria-label="${string('buttonUpload')}"><i class="fi-camera" id="photoEdit"></i></button>
      </div>
      <div class="named"><small>${string('labelNameChange')}</small></div>
      <div class="gender field"><span class="caption">${string('labelGender')}</span></div>
      <div class="buttons">
        <button class="button startGame" id="startGame">${string('buttonSubmit')}</button>
        <button class="button quiet later" hidden>${string('buttonSkipStep')}</button>
      </div>
      <p class="note">${string('bodyCanChangeLater')}</p>
    </div>
  </div>`;

/** True if the player has already chosen a name and a picture. */
const isKnown = ({ display, _empty, auto, pic, avatarId }: Profile): boolean =>
  Boolean(display && !_empty && !auto && (pic || avatarId));

/** Asks a new player for a name and a picture. Does nothing if the server could not provide their profile. */
export function showWelcome(isPortal: boolean, done: () => void): void {
  const open = (profile: Profile): void => {
    if (!document.getElementById(ID)) fyn_welcome.on(make('div'), { profile, isPortal, done });
  };
  theProfiles.get(
    theUser.userId,
    whileThere((profile) => {
      if (profile._untold) return;
      if (isKnown(profile)) done();
      else Avatar.load(whileThere(() => open(profile)));
    }),
  );
}
