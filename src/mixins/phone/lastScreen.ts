import { phone } from '@/shell/phone'
import { onBackPress } from '@/shell/screen'

/** For a screen that going back does not leave: on Android the app goes on in the background. */
export function useLastScreen(isLast: () => boolean = () => true): void {
  onBackPress(() => {
    if (!isLast()) return false
    if (phone.system === 'android') phone.moveToBack()
    return true
  })
}
