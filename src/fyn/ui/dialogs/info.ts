import { Alert } from '../../../widgets/alert.ts';
import { getAssetImage } from '../../pictures.ts';

/** Shows an explanation. It looks like an alert, but has an information icon. */
export const Info = {
  start(title: string, message: string, callback?: () => void): HTMLElement | undefined {
    const icon = getAssetImage('info_brown', true);
    icon.classList.add('gc_alert', 'info');
    return Alert.start(title, message, icon, callback);
  },
};
