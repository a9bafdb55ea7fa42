import { toPromise } from '../../core/flow.ts';
import { isResponseLost } from '../../core/http.ts';
import { string } from '../../core/strings.ts';
import { make, partOf, partsOf, setContent } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { html } from '../../platform/markup.ts';
import { type NamedId, theCountries } from '../../vod/caches/names.ts';
import { theProfiles } from '../../vod/caches/profiles.ts';
import type { Profile } from '../../vod/records.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { busyEvenIfClosed, isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import { Avatar } from '../models/avatar.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { fyn_list, fyn_textbox } from '../ui/controls/fields.ts';
import { fyn_portrait } from '../ui/players/portrait.ts';
import { fyn_uploader } from '../ui/players/uploader.ts';
import { onError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { settingsTabs } from '../ui/screen/settingsTabs.ts';
import { translateCountries } from '../ui/words/countries.ts';
import { fyn_age } from './age.ts';
import { OwnAlbum } from './album.ts';
import { fyn_useAvatar } from './avatarEditor.ts';
import { changeName } from './nameChange.ts';
import { reloadProfile } from './reloadProfile.ts';
import './texts.ts';

/** Pixels. Width and height of the requested photo. */
const PHOTO = 300;
/** The values that the fields and the avatar depend on. */
const SHOWN = ['display', 'auto', 'birthday', 'sex', 'countryId', 'avatarId'] as const;

/** The player's own profile, as others see it: picture, photos, name and personal details. */
class ProfileView extends Screen {
  private profile: Profile = {};
  private countries: NamedId[] = [];
  private readonly avatar = new Avatar();
  private readonly name = make('div');
  private readonly others = make('div');
  /** Number of changes that have been sent. */
  private changes = 0;

  protected override create(): void {
    super.create();
    this.setTitle(string('labelSettings'));
    void this.open();
  }

  private async open(): Promise<void> {
    const [countries = [], profile = {}] = await Promise.all([
      toPromise<NamedId[]>((...callbacks) => theCountries.get(...callbacks)),
      toPromise<Profile>((found) => theProfiles.get(theUser.userId, found)),
      toPromise<void>((done) => Avatar.load(done)),
    ]);
    this.whileAlive(() => {
      this.countries = translateCountries(countries);
      this.element.classList.add('paper', 'ownProfile');
      if (profile._untold && profile._empty) this.offerAgain();
      else this.show(profile);
    })();
  }

  /** Offers to load the profile again. If it were shown as empty, the next change would save it that way. */
  private offerAgain(): void {
    theProfiles.expire(theUser.userId);
    this.draw(
      settingsTabs(0),
      make(
        'div',
        'emptyList',
        retryButton(() => void this.open()),
      ),
    );
  }

  private show(profile: Profile): void {
    const { avatar } = this;
    const fields = make('div', 'card profileFields', this.name, this.others);
    const album = make('div', 'album');
    const head = make('header', 'card profileHead', headMarkup());
    const aboutYou = make('h2', 'aboutYou', string('labelAboutYou'));
    this.draw(settingsTabs(0), head, aboutYou, fields, make('h2', '', string('labelAlbum')), album);
    OwnAlbum.on(album);
    this.listen('fyn.player', (userId) => this.onProfileChange(userId), window);
    const { upload, chooseAvatar } = partsOf(head, 'upload', 'chooseAvatar');
    const face = partOf(head, 'profilePic', HTMLCanvasElement);
    fyn_portrait.on(face, { userId: theUser.userId, size: PHOTO });
    fyn_uploader.on(upload);
    for (const button of [face, chooseAvatar])
      onClick(button, () =>
        fyn_useAvatar
          .on(make('div'), { avatar })
          .chosen.addListener((avatarId) => this.save({ pic: 0, avatarId })),
      );
    this.updateFields(profile);
  }

  private updateFields(profile: Profile): void {
    this.profile = profile;
    this.avatar.fromString(profile.avatarId);
    const fields = {
      birthday: this.birthdayField(),
      sex: this.sexField(),
      countryId: this.countryField(),
    };
    // The ids let `setContent` return the focus to the field that is in use.
    for (const [id, field] of Object.entries(fields)) field.id = id;
    setContent(this.others, ...Object.values(fields));
    // The name is not replaced while the player is typing it.
    if (!this.hasOwnName && this.name.matches(':focus-within')) return;
    setContent(this.name, this.nameField());
  }

  /** True if the player has chosen their name, false if the server has assigned it. */
  private get hasOwnName(): boolean {
    const { auto, _empty } = this.profile;
    return !auto && !_empty;
  }

  /** A name that the server has assigned can be changed once for free. After that, a new name costs something. */
  private nameField(): HTMLElement {
    const { display = '', _empty } = this.profile;
    const field = fyn_textbox.on(make('label'), {
      label: string('labelNickname'),
      icon: 'background-color',
      text: _empty ? '' : display,
    });
    field.changed.addListener((name) => name.trim() && this.save({ display: name.trim() }));
    if (!this.hasOwnName) return field.element;
    field.lock();
    const change = make('button', 'button quiet', string('buttonChangeName'));
    onClick(change, () => changeName(() => this.refresh()));
    return make('div', 'nameField', field.element, change);
  }

  private birthdayField(): HTMLElement {
    const field = fyn_age.on(make('label'), { birthday: this.profile.birthday });
    field.agreed.addListener((birthday) => this.save({ birthday }));
    return field.element;
  }

  private sexField(): HTMLElement {
    const { avatar } = this;
    const field = fyn_list.on(make('label'), {
      label: string('labelSex'),
      icon: 'male-female',
      val: this.profile.sex ?? '',
      list: [
        ...(this.profile.sex === undefined ? [{ text: string('labelNotSet'), val: '' }] : []),
        { text: string('labelMale'), val: 0 },
        { text: string('labelFemale'), val: 1 },
      ],
    });
    field.changed.addListener((value) => {
      if (!value) return;
      avatar.sex = value === '1' ? 1 : 0;
      this.save({ sex: avatar.sex, avatarId: avatar.toString() });
    });
    return field.element;
  }

  private countryField(): HTMLElement {
    const field = fyn_list.on(make('label'), {
      label: string('labelCountry'),
      icon: 'map',
      val: this.profile.countryId ?? '',
      list: [
        { text: string('labelNotSet'), val: '' },
        ...this.countries.map(({ id, name }) => ({ text: name, val: id })),
      ],
    });
    field.changed.addListener((countryId) => countryId && this.save({ countryId }));
    return field.element;
  }

  /** Saves changes. The response counts even if the player has left the screen. */
  private save(changes: Profile): void {
    const { userId } = theUser;
    const change = ++this.changes;
    const isAlone = !isBusy(this);
    const answered = busyEvenIfClosed(this);
    const readAnew = (): void => {
      reloadProfile(userId);
      this.refresh();
    };
    setProfile(
      User.instance,
      changes,
      answered(() => {
        // With several pending requests, each response may lack the other changes.
        if (!isAlone || change !== this.changes) return readAnew();
        raise(window, 'fyn.player', userId);
      }),
      answered((status, error) => {
        onError('Profile')(status, error);
        if (isResponseLost(error)) readAnew();
        // The player can correct a name. A value from a list returns to the saved one.
        else if (!changes.display) this.whileAlive(() => this.updateFields(this.profile))();
      }),
    );
  }

  /**
   * Shows changes that were sent before the player left and came back. A new photo does not redraw the fields, because
   * the player may be using them.
   */
  private onProfileChange(userId: string): void {
    if (userId !== theUser.userId) return;
    const compare = (profile: Profile): void => {
      const isNew = SHOWN.some((key) => profile[key] !== this.profile[key]);
      if (isNew && !profile._untold && !isBusy(this)) this.updateFields(profile);
    };
    theProfiles.get(userId, this.whileAlive(compare));
  }

  private refresh(): void {
    theProfiles.get(
      theUser.userId,
      this.whileAlive((profile) => profile._untold || this.updateFields(profile)),
    );
  }
}

const headMarkup = () => html`
  <canvas class="profilePic"></canvas>
  <div class="buttons">
    <button class="button upload"><i class="fi-camera"></i> ${string('buttonUpload')}</button>
    <button class="button quiet chooseAvatar">${string('buttonAvatar')}</button>
  </div>
  <p class="note">${string('bodyNewPhoto')}</p>`;

export const showProfiles = (): void => void ProfileView.on(mainArea());
