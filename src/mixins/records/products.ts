/** The company's products, as far as they are picked: their names, numbers and prices are fields of its own form. */
import { crmApi } from '@/api/crm'
import { getFormItem } from '@/mixins/forms/formDefinitions'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import { getMoney, type Amount } from '@/util/money'

/** As records carry it. */
export interface StoredProduct {
  id: string
  typeId?: string
  typeName?: string
  productDetailVoList?: DefineFormContentVo[]
}

export interface Product extends StoredProduct {
  name: string
  number: string
  /** In units. */
  price: number
}

export interface ProductType {
  id: string
  name: string
  parentId?: string | null
}

/** Reads products as they are stored. */
export async function productReader(): Promise<(product: StoredProduct) => Product> {
  const fields = await getFormItem('product')
  const idOf = (role: string) => fields.find(({ systemField }) => systemField === role)?.id
  const [name, number, price] = ['name', 'number', 'price'].map(idOf)

  return product => {
    // nobody can tell its name and its price
    if (!fields.length) throw new Error('The products are not known')
    const valueOf = (fieldId?: string) =>
      product.productDetailVoList?.find(({ defineFormId }) => defineFormId === fieldId)?.defineFormContent
    return {
      ...product,
      name: String(valueOf(name) ?? ''),
      number: String(valueOf(number) ?? ''),
      price: Number(getMoney(valueOf(price) as Amount)) || 0,
    }
  }
}

export async function fetchProducts(productTypeId: string): Promise<Product[]> {
  const [read, { data: body }] = await Promise.all([
    productReader(),
    crmApi.getProduct<StoredProduct[]>({ productTypeId }),
  ])
  if (body.code !== 200) throw new Error('The products did not come')
  return (body.data ?? []).map(read)
}

export async function fetchProductTypes(): Promise<ProductType[]> {
  const { code, data } = (await crmApi.getProductTypeList<ProductType[]>()).data
  if (code !== 200) throw new Error('The types of products did not come')
  return data ?? []
}
