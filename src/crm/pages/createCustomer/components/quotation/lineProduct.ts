import type { DefinedForm } from '@/mixins/forms/definedForm'
import type { PickedProduct } from '@/mixins/forms/fixedForm'

/** What a line of a quotation offers; its price goes into the line. */
export const lineProduct = (form: () => DefinedForm) =>
  ({
    key: 'product',
    label: '关联产品',
    kind: 'product',
    hint: '请选择产品',
    required: true,
    chosen: (product?: PickedProduct) => form().setFieldValue('selling_price', product?.price),
  }) as const
