/** The sales process that a new record follows. Once stored it stays, and a record without one shows none. */
import { crmApi } from '@/api/crm'
import type { Row } from '@/mixins/forms/fixedForm'
import { loadable } from '@/mixins/server/loaded'

/** `objectType`: of those that follow the process; all are offered without it. `id`: of the stored record. */
export function processField(
  values: { process: Row | undefined },
  { objectType, id = '' }: { objectType?: string; id?: string } = {},
) {
  const processes = loadable(() =>
    crmApi.getProcessBoostFormList<Row[]>(objectType ? { objectType } : undefined),
  )
  if (!id) void processes.load()
  return {
    key: 'process',
    label: '销售流程',
    kind: 'row',
    hint: '选择销售流程',
    required: true,
    missing: '请选择销售流程',
    rows: processes,
    locked: Boolean(id),
    shown: () => !id || Boolean(values.process),
  } as const
}
