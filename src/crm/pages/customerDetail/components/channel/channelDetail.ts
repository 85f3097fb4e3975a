/** An agent or a partner, with the customers bound to it and those who stand below it. */
import { computed, ref } from 'vue'
import { crmApi } from '@/api/crm'
import type { TreeNode } from '@/components/common/basics/NavTree.vue'
import type { RecordAction } from '@/components/record/actions'
import type { DetailTab } from '@/components/record/detailTabs'
import { t } from '@/config/i18n'
import { formRight, records } from '@/config/records'
import { useRecordDetail, type DetailRecord } from '@/mixins/records/recordDetail'
import { useRecordValues } from '@/mixins/records/recordValues'
import type { Exposed } from '@/mixins/screens/backToFun'
import { dropRow, rowsOf, useLoaded } from '@/mixins/server/loaded'
import { navigateTo } from '@/util/navigate'
import { orDash, timeText } from '@/util/shownText'
import { listToTreePC, type Tree } from '@/util/tree'

interface ChannelRecord extends DetailRecord {
  userName?: string
  userBranchName?: string
  creatorName?: string
  createTime?: string
  lastFollowTime?: string
  lastFollowUserVo?: { name?: string } | null
  nextContactTime?: string
}

interface BoundCustomer {
  id: string
  lastFollowTime?: string
}

interface Subordinate {
  id: string
  parentId?: string
}

const channels = {
  agent: {
    request: crmApi.getAgentDetail,
    journey: crmApi.getAgentEventList,
    customers: crmApi.getCustomerByAgent,
    subordinates: crmApi.getAgentByAgent,
    unbind: crmApi.unbindCustomer,
    remove: crmApi.deletAgent,
    glyph: 'dailishang',
    editRight: 'crm/channel/agent:update',
    heirs: { subordinates: 'toAgentId', customers: 'customerToAgentId' },
    colon: ': ',
    opensByTitle: false,
  },
  deputy: {
    request: crmApi.getDeputyDetail,
    journey: crmApi.getDeputyEventList,
    customers: crmApi.getCustomerByDeputy,
    subordinates: crmApi.getDeputyByDeputy,
    unbind: crmApi.deputyUnbindCustomer,
    remove: crmApi.deletDeputy,
    glyph: 'caidanlan-shangcheng-fenxiaoshangmaijiaguanli',
    editRight: 'crm/channel/deputy:edit',
    heirs: { subordinates: 'toDeputyId', customers: 'customerToDeputyId' },
    colon: ' : ',
    opensByTitle: true,
  },
} as const

export type Channel = keyof typeof channels

export function useChannelDetail(kind: Channel) {
  const channel = channels[kind]
  const { name: word, form } = records[kind]
  const detail = useRecordDetail<ChannelRecord>({
    objectType: kind,
    request: channel.request,
    journey: { request: channel.journey },
  })
  const { id, start, values } = detail

  const showRemoval = ref(false)
  const customers = useLoaded(() => channel.customers<BoundCustomer[]>({ [`${kind}Id`]: id }))
  const subordinates = useLoaded(() => channel.subordinates<Subordinate[]>({ [`${kind}Id`]: id }))
  const customerValues = useRecordValues('customer')

  const customerRow = (customer: BoundCustomer) => ({
    title: customerValues.text(customer, 'name'),
    to: records.customer.detail,
    query: { id: customer.id },
    opensByTitle: channel.opensByTitle,
    lines: [
      [
        customerValues.fieldOf('grade')?.name || t('crm.customerGrade'),
        orDash(customerValues.text(customer, 'grade')),
      ].join(channel.colon),
      `最后跟进时间: ${timeText(customer.lastFollowTime, 'MM/DD HH:mm')}`,
    ],
  })

  const toNode = ({ children, ...row }: Tree<Subordinate>): TreeNode => ({
    id: row.id,
    title: values.raw(row, 'name'),
    status: true,
    childrenList: children?.map(toNode),
  })
  const tree = computed(() => (listToTreePC(rowsOf(subordinates)) ?? []).map(toNode))

  async function unbind(customerId: string) {
    const isDone = await start({
      ask: '确认解绑该客户？',
      send: () => channel.unbind({ customerId }),
      done: '操作成功',
      reload: customers.load,
    })
    if (isDone) dropRow(customers, ({ id }) => id === customerId)
  }

  /** What stands below goes to others, or to nobody. */
  const remove = (subordinatesTo: string, customersTo: string) => {
    const { heirs } = channel
    return start({
      send: () =>
        channel.remove({ id, [heirs.customers]: customersTo, [heirs.subordinates]: subordinatesTo }),
      done: '删除成功',
      leave: [{ key: 'getDataList' }, { key: 'getConfig' }],
    })
  }

  const writeFollowup = () =>
    navigateTo('/crm/pages/newFollowupRecord/newFollowupRecord', {
      customerId: id,
      customerName: detail.name,
      dataType: kind,
      dataId: id,
      isTransferPlan: 'true',
    })

  const createCustomer = () =>
    navigateTo('/crm/pages/createCustomer/createCustomer', {
      [`${kind}Id`]: id,
      [`${kind}Name`]: detail.name,
    })

  const createSubordinate = () => navigateTo(form, { parentId: id, parentName: detail.name })

  const actions = (): RecordAction[] => [
    { type: 'follow', authority: 'crm/production/follow:add', run: writeFollowup },
    { type: 'edit', authority: channel.editRight, run: () => navigateTo(form, { id }) },
    {
      type: 'addCustomer',
      text: '新建客户',
      icon: 'customer-bussinessman',
      authority: formRight('customer'),
      run: createCustomer,
    },
    {
      type: 'addSubordinate',
      text: `新建${word}`,
      icon: channel.glyph,
      authority: formRight(kind),
      run: createSubordinate,
    },
    { type: 'del', authority: `crm/channel/${kind}:del`, run: () => (showRemoval.value = true) },
  ]

  const tabs: DetailTab<ChannelRecord>[] = [
    { id: 'allDynamic', name: '全部旅程', journey: detail.journey },
    {
      id: 'detail',
      name: `${word}详情`,
      blocks: row => [
        { title: t('crm.essentialInformation'), fields: detail.fields },
        {
          title: t('crm.systemInformation'),
          rows: [
            [t('crm.department'), orDash(row.userBranchName)],
            [t('crm.personInCharge'), orDash(row.userName)],
            [t('crm.creater'), orDash(row.creatorName)],
            [t('crm.screeningConditions5'), timeText(row.createTime)],
            [t('crm.followPeople'), orDash(row.lastFollowUserVo?.name)],
            [t('crm.nextContactTime'), timeText(row.nextContactTime)],
          ],
        },
      ],
    },
    { id: 'customers', name: '客户' },
    { id: 'subordinates', name: `${word}列表` },
  ]

  return {
    kind,
    word,
    detail,
    tabs,
    actions,
    customers,
    customerRow,
    unbind,
    subordinates,
    tree,
    showRemoval,
    remove,
    exposed: {
      ...detail.exposed,
      getCustomerList: customers.load,
      ...(kind === 'deputy' && { getDeputyList: subordinates.load }),
    } satisfies Exposed,
  }
}

export type ChannelDetail = ReturnType<typeof useChannelDetail>
