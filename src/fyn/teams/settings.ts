/*
 * Builds the dialog in which a team's leader sets who can join and what the motto says. One table
 * of preferences drives it: each entry becomes a select whose class comes from its id, and the
 * part method finds it again by that class to lock or read it. On submit, a changed motto is sent
 * first and the preferences follow from either of its callbacks, so the two requests do not
 * overlap.
 */
import { string, type TextKey } from '../../core/strings.ts';
import { make, partOf } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { gc_text } from '../../widgets/text.ts';
import { type Team, type TeamPreference, theGuilds } from '../models/guilds.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { showTeamNotice, teamErrorHandler } from './teamActions.ts';
import './texts.ts';

interface Preference {
  id: keyof TeamPreference;
  label: TextKey;
  choices: [text: string, value: number][];
}

/**
 * Built anew on each call, so the texts are looked up when the dialog needs them. Object.entries
 * gives the keys of the maps as text, hence Number: the value has to be a number to pass the
 * strict comparison that marks the selected option.
 */
const preferences = (): Preference[] => [
  {
    id: 'pub',
    label: 'labelGuildSettingsPub',
    choices: [
      [string('labelPublic'), 1],
      [string('labelPrivate'), 0],
    ],
  },
  {
    id: 'minLevel',
    label: 'labelLevelRequirement',
    choices: [
      [string('labelAny'), 0],
      ...[10, 25, 50, 100].map((level): [string, number] => [`${level}+`, level]),
    ],
  },
  {
    id: 'casual',
    label: 'labelCompetitiveness',
    choices: Object.entries(theGuilds.casualStringMap).map(([value, key]) => [string(key), Number(value)]),
  },
  {
    id: 'focus',
    label: 'labelFocus',
    choices: Object.entries(theGuilds.focusStringMap).map(([value, key]) => [string(key), Number(value)]),
  },
];

/** Lets the leader decide who can join the team, and edit its motto. */
class fyn_guildSettings extends fyn_dialog {
  private motto: gc_text | undefined;
  /** The motto when the dialog opened. It is only saved if this player has changed it. */
  private initialMotto = '';

  protected override create(): void {
    super.create();
    const { guild } = theGuilds;
    if (!guild) return this.close();
    this.element.id = 'guildSettings';
    this.setTitle(string('labelTeamSettings'));
    this.$body.append(...preferences().map((one) => make('div', one.id, preference(one, guild))));
    this.part('pub').after(make('p', 'note', string('guildSettingsNote')));
    this.listenNative(this.part('pub'), 'change', () => this.updateDisabled());
    // A change event only follows a choice by the player, so the first state has to be set here.
    this.updateDisabled();
    this.initialMotto = guild.motd ?? '';
    const hint = string('buttonGMsg');
    this.motto = gc_text.on(make('div'), {
      defaultText: hint,
      text: this.initialMotto,
      inline: 0,
      target: 'submit',
    });
    this.$body.append(make('label', 'field', make('span', '', hint), this.motto.element));
    this.addButton({ id: 'submit', text: string('labelOkay') });
  }

  private part(id: keyof TeamPreference): HTMLSelectElement {
    return partOf(this.$body, `${id}Value`, HTMLSelectElement);
  }

  /** The other preferences only apply to teams that are open to all. */
  private updateDisabled(): void {
    // A disabled select keeps its value, so onAction still sends all four preferences for a
    // private team.
    for (const id of ['minLevel', 'casual', 'focus'] as const) {
      this.part(id).disabled = this.part('pub').value === '0';
    }
  }

  protected override onAction(): void {
    const value = (id: keyof TeamPreference): number => Number(this.part(id).value);
    const wanted = Object.fromEntries(preferences().map(({ id }) => [id, value(id)])) as TeamPreference;
    const answered = busyEvenIfClosed(this);
    const motto = this.motto?.text().trim() ?? '';
    // Stays undefined unless the server accepts a new motto, so no motto notice appears when only
    // the preferences were saved.
    let savedMotto: string | undefined;
    const saved = answered(() => {
      this.close();
      if (savedMotto !== undefined) showTeamNotice(string('msgMotd', savedMotto));
    });
    const save = (): void => theGuilds.setGuildPreference(wanted, saved, answered(teamErrorHandler()));
    if (motto === this.initialMotto) return save();
    // The preferences are saved even if the motto is refused.
    theGuilds.motd(
      motto,
      ({ motd = motto }) => {
        savedMotto = motd;
        save();
      },
      (...why) => {
        teamErrorHandler()(...why);
        save();
      },
    );
  }
}

/**
 * A preference that the team lacks counts as 0 for pub and as 1 for the others. For minLevel, 1
 * equals none of 0, 10, 25, 50 and 100, so no option is marked and the browser shows the first
 * one, which is 0.
 */
const preference = ({ id, label, choices }: Preference, team: Team): Html => html`
  <label class="field"><span>${string(label)}</span>
    <select class="${id}Value">
      ${choices.map(
        ([text, value]) =>
          html`<option value="${value}" ${Number(team[id] ?? (id === 'pub' ? 0 : 1)) === value && 'selected'}>${text}</option>`,
      )}
    </select>
  </label>`;

/**
 * The id set in create doubles as the sign that the dialog is open, so a second call does not add
 * another.
 */
export function showTeamSettings(): void {
  if (theGuilds.admin() && !document.getElementById('guildSettings')) fyn_guildSettings.on(make('div'));
}
