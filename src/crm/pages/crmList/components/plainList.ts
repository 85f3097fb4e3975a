/** The lists of what passed between the staff and its customers: records without fields of the company's own. */
import type { ListQuery, PageResult, Reply } from '@/common/reply'
import { sectionsOf } from '@/components/crm/filter/filterSections'
import { records, type RecordName } from '@/config/records'
import { useSearchList, type SearchList, type SearchListConfig } from '@/mixins/lists/searchList'
import { useScreen } from '@/shell/screen'

interface PlainListConfig<Row> extends Omit<SearchListConfig<Row>, 'request' | 'title'> {
  kind: RecordName
  title?: string
  /** With what the filter has of its own, such as the days between which a record was written. */
  request: (query: ListQuery & { q: string }) => Promise<Reply<PageResult<Row>>>
}

export function usePlainList<Row extends { id: string }>(config: PlainListConfig<Row>): SearchList<Row> {
  const { kind, request, title = records[kind].name, ...settings } = config
  const scope = useScreen().query.scope === 'my' ? 'my' : ''
  return useSearchList<Row>({
    title,
    placeholder: '搜索...',
    scopeTitle: '范围',
    sendsOwnScope: true,
    isOwn: Boolean(scope),
    sections: sectionsOf(kind),
    ...settings,
    request: ({ page, q, permission, filter }) =>
      request({ beginTime: '', endTime: '', ...filter, ...page, q, scope, permission }),
  })
}
