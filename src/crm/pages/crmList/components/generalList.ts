/** The general list: what one kind of record is asked for, and which of its fields narrow it. */
import { computed } from 'vue'
import { bodyOf, type ListQuery, type PageResult } from '@/common/reply'
import { t } from '@/config/i18n'
import { getFormItem } from '@/mixins/forms/formDefinitions'
import { useSearchList } from '@/mixins/lists/searchList'
import { loadOnShow } from '@/mixins/server/loaded'
import { useScreen } from '@/shell/screen'
import { useSetupStore } from '@/store/setup'
import { kindNamed } from '@/util/defineForm/fieldKinds'
import type { DefineFormVo } from '@/util/defineForm/model'
import { getOptions } from '@/util/defineForm/options'
import { fieldReader } from '@/util/defineForm/values'
import type { FilterSection } from '@/util/filters'
import { orNothing } from '@/util/requests'
import type { GeneralKind, GeneralRecord } from './generalKinds'
import { useInitials } from './initials'

const customerSorts = [
  { id: 'createTime', name: '创建时间' },
  { id: 'followTime', name: '最近跟进时间' },
  { id: 'initial', name: '按首字母排序' },
]

const creationTime = (): FilterSection => ({
  key: 'creationTime',
  title: t('crm.screeningConditions5'),
  kind: 'range',
  isShort: true,
  startsWithDays: true,
  members: ['beginTime', 'endTime'],
})

/** Choices are asked for by their names. */
function sectionOf(field: DefineFormVo): FilterSection {
  const { id: key, name: title, formType, systemField } = field
  if (systemField === 'region') return { key, title, kind: 'region' }
  if (!kindNamed(formType).isChoice) return { key, title, kind: 'inputs' }
  return { key, title, kind: 'several', chips: getOptions(field).map(({ name }) => ({ id: name, name })) }
}

export function useGeneralList(kind: GeneralKind) {
  const { query } = useScreen()
  const scope = query.scope === 'my' ? 'my' : ''
  const setup = useSetupStore()
  const isOfCustomers = kind.record === 'customer'

  const fields = computed(() => setup.formItemData[kind.form ?? ''] ?? [])
  if (kind.form) loadOnShow(() => orNothing(getFormItem(kind.form)))

  /** The user's own choice of fields to filter by; the screen that makes it calls this. */
  const getConfig = () => orNothing(setup.getMyConfig())
  if (kind.form) void getConfig()
  const offered = computed(() => {
    const ids = Object.keys(setup.myConfigData[`${kind.form}QueryMap`] ?? {})
    return fields.value.filter(({ id, systemField }) => ids.includes(id) && systemField !== 'secondName')
  })

  const ask = async (asked: ListQuery) => bodyOf(await kind.request<PageResult<GeneralRecord>>(asked))
  const initials = useInitials(ask)

  const page = useSearchList<GeneralRecord>({
    title: kind.title(),
    scopeTitle: '范围',
    isOwn: Boolean(scope),
    sendsOwnScope: true,
    sorts: isOfCustomers ? customerSorts : undefined,
    firstSort: 'createTime',
    resettable: true,
    sections: computed(() => [...kind.sections(), ...offered.value.map(sectionOf), creationTime()]),
    request({ page, q, permission, sortField, filter }) {
      const { beginTime = '', endTime = '', status = [], ...chosen } = filter
      const sections = kind.sections()
      const own = sections.flatMap(({ key }) => (chosen[key] ? [[key, chosen[key]]] : []))
      // what remains are fields, those that were offered when it was confirmed
      const conditions = Object.entries(chosen)
        .filter(([key]) => !sections.some(section => section.key === key))
        .map(([defineFormId, values]) => ({
          likeQuery: true,
          defineFormId,
          defineFormContent: (values as string[]).filter(Boolean),
        }))
      const asked: ListQuery = {
        ...kind.base,
        ...Object.fromEntries(own),
        ...page,
        q,
        scope,
        permission,
        beginTime,
        endTime,
        status,
        ...(kind.form && { [`${kind.form}DetailList`]: conditions }),
      }
      if (!isOfCustomers) return ask(asked)
      const ofCustomers = {
        ...asked,
        sortType: sortField || 'createTime',
        initial: '',
        toFollow: query.toFollow === '1',
      }
      return sortField === 'initial' ? initials.request(ofCustomers) : ask(ofCustomers)
    },
  })

  return {
    page,
    reader: computed(() => fieldReader(kind.form ?? '', fields.value)),
    initials,
    getConfig,
  }
}
