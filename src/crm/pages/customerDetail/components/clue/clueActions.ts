/** What can be done with a clue: in a pool, and with an owner. */
import { crmApi } from '@/api/crm'
import type { RecordAction } from '@/components/record/actions'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import type { ScreenCall } from '@/mixins/screens/backToFun'
import { useScreen } from '@/shell/screen'
import { navigateTo } from '@/util/navigate'
import type { ClueRecord } from './clueRecord'

/** The clue has left the list below, which goes on with the next one. */
export const leave: ScreenCall[] = [{ key: 'getDataList', val: 'next' }, { key: 'getConfig' }]

/**
 * Callbacks that the caller supplies. The actions `abandon` and `merge` do nothing but run them,
 * so whatever request follows is the caller's to send.
 */
interface Sheets {
  abandon: () => void
  merge: () => void
}

/**
 * Binds the clue's id and the helpers of `detail` once, and returns a function that turns a clue
 * into its list of actions. Call that function again when the clue changes, since the conditions
 * are worked out from its argument.
 */
export function useClueActions(detail: RecordDetail<ClueRecord>, sheets: Sheets) {
  const { id, star, start, handOver } = detail
  const { pageType = '' } = useScreen().query

  // Names no `leave`, unlike assigning, transferring and deleting: claiming does not ask for the
  // clue to be taken off the list below.
  const claim = () => start({ ask: '确认领取线索？', send: () => crmApi.getClue({ id }), done: '领取成功' })

  const assign = () =>
    handOver('选择负责人', {
      ask: ({ name }) => `确认将线索分配给【${name}】？`,
      // The picked colleague serves twice: the name goes into the question, the id into the
      // request.
      send: user => crmApi.assignClue({ id, userId: user.id }),
      done: '分配成功',
      leave,
    })

  const transfer = () =>
    handOver('选择负责人', {
      ask: ({ name }) => `确认将线索转移到【${name}】？`,
      send: user => crmApi.transClue({ id, userId: user.id }),
      done: '转移成功',
      leave,
    })

  const remove = () =>
    start({
      ask: '确认删除线索？',
      deletes: true,
      // The call takes a list of ids, so the single id is wrapped in an array.
      send: () => crmApi.deletClue([id]),
      done: '删除成功',
      leave,
    })

  const edit = () => navigateTo('/crm/pages/createCustomer/createClue', { id, pageType })
  const turn = () => navigateTo('/crm/pages/createCustomer/turnClue', { id, processFlowId: '' })
  const share = () => navigateTo('/crm/pages/customerDetail/share', { id, dataType: 'clue' })

  return (clue: ClueRecord): RecordAction[] => {
    const { status, isAssign, isCanDraw, isCanAssign, processBoostId } = clue
    // Status 3 hides following up, editing, assigning and the other actions tied to `isOpen`. A
    // missing status counts as open.
    const isOpen = status !== 3

    // Made anew for each clue because it carries the clue's own members. Null or undefined ones
    // become empty strings.
    const writeFollowup = () =>
      navigateTo('/crm/pages/newFollowupRecord/newFollowupRecord', {
        objectId: id,
        customerId: clue.customerId ?? '',
        dataType: 'clue',
        isTransferPlan: 'true',
        processId: clue.processId ?? '',
        processBoostId: processBoostId ?? '',
        processName: clue.processName ?? '',
      })
    const follow: RecordAction = {
      type: 'follow',
      authority: 'crm/production/follow:add',
      show: isOpen,
      run: writeFollowup,
    }

    // Exactly 0 means the pool; a missing `isAssign` falls through to the owner's list. For `{
    // isAssign: 0, status: 3, isCanDraw: 1, isCanAssign: 1 }`, `get` is shown, as it looks at
    // `isCanDraw` alone, while `assign` is hidden because the clue is not open.
    if (isAssign === 0)
      return [
        follow,
        star,
        { type: 'edit', authority: 'crm/clue/pool:update', show: isOpen, run: edit },
        { type: 'get', authority: 'crm/clue/pool:get', show: isCanDraw === 1, run: claim },
        { type: 'assign', authority: 'crm/clue/pool:assign', show: isOpen && isCanAssign === 1, run: assign },
        { type: 'del', authority: 'crm/clue/pool:del', run: remove },
      ]
    // Turning into a customer also needs an empty `processBoostId`, and abandoning needs
    // `detail.isOwner`; the other conditions here rest on the status alone.
    return [
      follow,
      star,
      { type: 'edit', authority: 'crm/clue/clue:update', show: isOpen, run: edit },
      {
        type: 'turn',
        text: '转客户',
        icon: 'customer-bussinessman',
        authority: 'crm/clue/clue:turn',
        show: isOpen && !processBoostId,
        run: turn,
      },
      {
        type: 'abandon',
        authority: 'crm/clue/clue:giveup',
        show: isOpen && detail.isOwner,
        run: sheets.abandon,
      },
      { type: 'trans', authority: 'crm/clue/clue:trans', show: isOpen, run: transfer },
      {
        type: 'merge',
        text: '合并',
        icon: 'add',
        authority: 'crm/clue/clue:merge',
        show: isOpen,
        run: sheets.merge,
      },
      { type: 'share', run: share },
      { type: 'del', authority: 'crm/clue/clue:del', run: remove },
    ]
  }
}
