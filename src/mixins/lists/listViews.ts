import { systemApi } from '@/api/system'
import { Refused } from '@/common/reply'
import { ofThisSignIn } from '@/common/session'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import { mergeViews, type ViewConfig } from '@/util/listFilter'

/** The user's own settings of an object type's views. */
async function ownViews(objectType: string): Promise<Partial<ViewConfig>[] | null | undefined> {
  const setup = useSetupStore()
  const known = () =>
    setup.myConfigData.viewConfigJson?.[objectType] as Partial<ViewConfig>[] | null | undefined
  if (!known()) await setup.getMyConfig()
  return known()
}

/** The list views of an object type, loaded once for as long as the sign-in lasts. */
export async function getLayout(
  objectType: string,
  systemType = 'crm',
  templateId = '',
  force = false,
): Promise<ViewConfig[]> {
  const root = useRootStore()
  const known = root.layoutData[objectType]
  if (known?.length && !force) return known
  const own = await ownViews(objectType)
  const { success, data, msg } = await ofThisSignIn(
    systemApi.getViewConfig<ViewConfig[]>({ objectType, systemType, templateId }),
  )
  if (success !== 0) throw new Refused(msg)
  const views = mergeViews(data ?? [], own)
  // without the user's own settings they are no more than a stopgap
  if (useSetupStore().isMyConfigKnown) root.layoutData = { ...root.layoutData, [objectType]: views }
  return views
}
