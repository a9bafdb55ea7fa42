import type { ApiError } from '../../../core/http.ts';
import { isText, string } from '../../../core/strings.ts';
import { Alert } from '../../../widgets/alert.ts';
import { reasonOf } from '../../errors.ts';

/** Shows an error: with the text for this operation and status if there is one, otherwise with the server's message. */
export function showFailure(
  title: string,
  context: string,
  status: number,
  error: ApiError,
  closed?: () => void,
): void {
  const key = `error${context}${status}`;
  Alert.start(title, isText(key) ? string(key) : reasonOf({ ...error, status }), undefined, closed);
}
