/** The widget that edits each kind of field. The rarer ones come when a form has them. */
import type { AsyncComponentLoader, Component } from 'vue'
import { lazyPart } from '@/shell/lazyPart'
import { isRegistryName, type DefineFormVo } from '@/util/defineForm/model'
import { formTypeOf, type FormType } from '@/util/defineForm/fieldKinds'
import ChoiceWidget from './widgets/ChoiceWidget.vue'
import DateRangeWidget from './widgets/DateRangeWidget.vue'
import DateWidget from './widgets/DateWidget.vue'
import RegionWidget from './widgets/RegionWidget.vue'
import TextareaWidget from './widgets/TextareaWidget.vue'
import TextWidget from './widgets/TextWidget.vue'
import { boxShape, editorShape, filesShape, signatureShape } from './widgetShapes'

const lazyWidget = (loader: AsyncComponentLoader<Component>, shape: Component = boxShape) =>
  lazyPart(loader, shape)

const UploadWidget = lazyWidget(() => import('./widgets/UploadWidget.vue'), filesShape)
const RecordWidget = lazyWidget(() => import('./widgets/RecordWidget.vue'))

/** Nothing for kinds that are drawn with others. */
const widgets: Record<FormType, Component | undefined> = {
  text: TextWidget,
  mobile: TextWidget,
  phone: TextWidget,
  email: TextWidget,
  number: TextWidget,
  amount: TextWidget,
  percent: TextWidget,
  formula: TextWidget,
  textarea: TextareaWidget,
  rich_text: lazyWidget(() => import('./widgets/RichTextWidget.vue'), editorShape),
  radio: ChoiceWidget,
  checkbox: ChoiceWidget,
  date: DateWidget,
  date_range: DateRangeWidget,
  region: RegionWidget,
  contacts: RecordWidget,
  customer: RecordWidget,
  opportunity: RecordWidget,
  quotation: RecordWidget,
  contract: RecordWidget,
  user: RecordWidget,
  branch: RecordWidget,
  relevance: RecordWidget,
  upload: UploadWidget,
  image: UploadWidget,
  location: lazyWidget(() => import('./widgets/LocationWidget.vue')),
  signature: lazyWidget(() => import('./widgets/SignatureWidget.vue'), signatureShape),
  // AddressFields asks for all levels at once, FormBox draws what holds other fields
  country: undefined,
  province: undefined,
  city: undefined,
  district: undefined,
  street: undefined,
  group: undefined,
  region_location: undefined,
  // the record that owns a row is known
  master: undefined,
}

const RegistryNameWidget = lazyWidget(() => import('./widgets/RegistryNameWidget.vue'))

const RowWidget = lazyWidget(() => import('./widgets/RowWidget.vue'))
const PersonWidget = lazyWidget(() => import('./widgets/PersonWidget.vue'))

/** Of the kinds that only the app's own forms have. */
const ownWidgets: Partial<Record<string, Component>> = {
  row: RowWidget,
  rows: RowWidget,
  record: lazyWidget(() => import('./widgets/SearchedRecordWidget.vue')),
  product: lazyWidget(() => import('./widgets/ProductWidget.vue')),
  tags: lazyWidget(() => import('./widgets/TagsWidget.vue')),
  person: PersonWidget,
  people: PersonWidget,
}

export function widgetOf(field: DefineFormVo): Component | undefined {
  if (ownWidgets[field.formType]) return ownWidgets[field.formType]
  if (isRegistryName(field)) return RegistryNameWidget
  // a list of boxes stays one, even for regions
  return widgets[field.formType === 'checkbox' ? 'checkbox' : formTypeOf(field)]
}
