import { message } from '@/platform/dialogs'
import { Cancelled, Refused } from '@/platform/errors'
import { useNavigation } from '@/platform/pages'

/**
 * Returns an error handler that opens the page for unlocking a report: if the test was already submitted on another
 * device (410), or if the report is locked, say after a refund (403).
 *
 *     await http.get('app/personality/getMbtiReportInfo', { testId }).catch(openUnlockPage)
 */
export function useUnlockPage(testId: string) {
  const { replacePage } = useNavigation()
  return async (fault: unknown): Promise<never> => {
    if (!(fault instanceof Refused) || ![403, 410].includes(fault.code))
      throw fault
    message(fault.message, 'info')
    await replacePage('/pages/personality/pay', { testId })
    throw new Cancelled(fault.message)
  }
}
