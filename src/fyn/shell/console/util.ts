/** Functions of the user interface, and helpers for debugging, for the browser console. */

export { hasDialog } from '../../../widgets/layerStack.ts';
export { getCurrentToxicity } from '../../models/plots.ts';
export { getAssetImage, getImageUrl } from '../../pictures.ts';
export { showEmotes } from '../../ui/controls/emotePicker.ts';
export { processUserInput } from '../../ui/controls/userInput.ts';
export { chooseItem, findItem } from '../../ui/dialogs/chooseItem.ts';
export { confirm } from '../../ui/dialogs/confirm.ts';
export { showModal } from '../../ui/dialogs/modal.ts';
export { showNotification } from '../../ui/dialogs/notification.ts';
export { rise, showReceivedItem } from '../../ui/dialogs/receivedItem.ts';
export { smokey, smokeySimple } from '../../ui/dialogs/toast.ts';
export { drawNames, getDisplay, getTrophyLevel } from '../../ui/players/names.ts';
export { configs, getStaticVars, setStaticVar } from '../../ui/screen/deviceSettings.ts';
export { apiError, onError } from '../../ui/screen/failures.ts';
export { processNotification } from '../../ui/screen/replies.ts';
export { getTemplate } from '../../ui/screen/templates.ts';
export { readableSeconds } from '../../ui/words/durations.ts';
export { getLevelColor, kilo, numberWithCommas } from '../../ui/words/formats.ts';
export { getStringFill, processString } from '../../ui/words/processString.ts';
