import { message } from '@/platform/dialogs'
import { Cancelled, Refused } from '@/platform/faults'
import { useNavigation } from '@/platform/pages'

/**
 * What a test says no to leads to the lock of its report: more answers once another device has handed them in (410),
 * and the report itself after its price was given back (403).
 *
 *     await http.get('app/personality/getMbtiReportInfo', { testId }).catch(toLock)
 */
export function useLock(testId: string) {
  const { replacePage } = useNavigation()
  return async (fault: unknown): Promise<never> => {
    if (!(fault instanceof Refused) || ![403, 410].includes(fault.code))
      throw fault
    message(fault.message, 'info')
    await replacePage('/pages/personality/pay', { testId })
    throw new Cancelled(fault.message)
  }
}
