/*
 * Drives `useDefinedForm` without mounting a component. Small builders make fields, layout rules
 * and a reply of the server; `fill` takes these in, the tests write values, and what comes out is
 * read from the entries, from `complaint` and from `toSend`. Values can be checked right after a
 * write, without waiting for a tick, because the rule states are copied onto the entries by a
 * synchronous watcher. The way a value is written matters: `setValue` counts as the user's own
 * entry, `suggestValues` and `setFieldValue` as the screen's, and a direct assignment to
 * `defineFormContent` skips both the bookkeeping and the check of dependent choices.
 */
import { describe, expect, it, vi } from 'vitest'
import { systemApi } from '@/api/system'
import type { DefineFormVo } from '@/util/defineForm/model'
import { useDefinedForm, type FormEntry } from './definedForm'

/**
 * One id serves as identification, system field and name too, so a test can look a field up by any
 * of these keys, and a complaint about "b" reads `[b]不能为空`. `more` is spread last and may override
 * them.
 */
const field = (id: string, formType = 'text', more: Partial<DefineFormVo> = {}): DefineFormVo => ({
  id,
  identification: id,
  name: id,
  formType,
  systemField: id,
  ...more,
})

/**
 * One layout rule: while `source` equals `value`, the operation applies to `target`. For "show"
 * the reverse holds as well: the target is hidden as long as the condition fails.
 */
const when = (source: string, value: string, operationType: string, target: string) => ({
  isEnable: 1,
  formConfigVo: {
    jsonDataList: [
      {
        condition: [{ field: source, formType: 'text', symbol: 'EQ', defineFormContent: [value] }],
        operation: [{ childOperation: [{ operationType, field: target }] }],
      },
    ],
  },
})
/**
 * The rules travel as a JSON string inside `dataJson`. The id has to be there: `askSettings` sends
 * no request once the settings have one.
 */
const settings = (...formLayoutRuleVoList: object[]) => ({
  id: 's1',
  dataJson: JSON.stringify({ formLayoutRuleVoList }),
})

/**
 * The layout places the given fields in their order, since a field that it leaves out is not asked
 * for. `more` comes last, so a test can put its own `formStyle` in place of this one.
 */
const contents = (defineFormList: DefineFormVo[], more: object = {}) => ({
  defineFormList,
  formStyle: {
    id: 'style',
    content: JSON.stringify(defineFormList.map(({ identification }) => ({ identification }))),
  },
  ...more,
})

describe('a defined form', () => {
  it('sends stored and new values in their wire form, and keeps what is on the screen', () => {
    const form = useDefinedForm()
    form.fill(
      contents(
        [field('name'), field('money', 'amount'), field('tags', 'checkbox'), field('note', 'rich_text')],
        {
          detailList: [{ id: 'v1', defineFormId: 'money', defineFormContent: '2500' }],
        },
      ),
    )
    form.setFieldValue('name', ' Li ')
    form.entryById('tags')!.defineFormContent = ['a']
    form.entryById('note')!.richImgContent = ['<img src="x">']
    const sent = form.toSend({ contactsId: '9' })
    // One conversion per kind: text loses its outer blanks, the 2.5 on the screen goes out as
    // 2500, a list of choices becomes a JSON string, and pictures are joined onto the text, which
    // is empty here.
    expect(sent.map(item => item.defineFormContent)).toEqual(['Li', 2500, '["a"]', '<img src="x">'])
    expect(sent[1]).toMatchObject({ id: 'v1', contactsId: '9' })
    // The definition of the field is needed only for the conversion and must not reach the server.
    expect(Object.keys(sent[0]!)).not.toContain('filedData')
    expect(form.valueOf('money')).toBe('2.5')
    // Sending works on copies. Were the entries themselves converted, the second call would start
    // from 2500 instead of 2.5 and give another result.
    expect(form.toSend()).toEqual(form.toSend())
  })

  it('hides what follows from a hidden field, sends it empty, and keeps what stands in it', () => {
    const form = useDefinedForm()
    // The rules form a chain: a shows b, and b shows c.
    const rules = settings(when('a', '1', 'show', 'b'), when('b', '2', 'show', 'c'))
    form.fill(contents([field('a'), field('b'), field('c')], { formSetVo: rules }))
    form.entryById('a')!.defineFormContent = '1'
    form.entryById('b')!.defineFormContent = '2'
    form.entryById('c')!.defineFormContent = 'typed'
    expect(form.entryById('c')!.show).toBe(true)

    // Only a changes, yet c goes too: the hidden b counts as empty, so its "2" no longer meets the
    // condition for c.
    form.entryById('a')!.defineFormContent = '0'
    expect(form.entries.value.map(({ show }) => show)).toEqual([true, false, false])
    expect(form.toSend().map(item => item.defineFormContent)).toEqual(['0', '', ''])
    // Nothing had been erased. Hiding only mutes an entry, so both typed values are sent again as
    // soon as the chain holds.
    form.entryById('a')!.defineFormContent = '1'
    expect(form.toSend().map(item => item.defineFormContent)).toEqual(['1', '2', 'typed'])
  })

  it('asks only for what the rules show', () => {
    const form = useDefinedForm()
    const must = { attributes: JSON.stringify({ isMust: 1 }) }
    form.fill(
      contents([field('a'), field('b', 'text', must), field('c')], {
        formSetVo: settings(when('a', '1', 'show', 'b'), when('a', '1', 'required', 'c')),
      }),
    )
    // Nothing is missing yet: b is mandatory by its attributes but hidden, and c becomes required
    // only when a is "1".
    expect(form.complaint()).toBe('')
    form.entryById('a')!.defineFormContent = '1'
    expect(form.complaint()).toBe('[b]不能为空')
    form.entryById('b')!.defineFormContent = 'x'
    expect(form.complaint()).toBe('[c]不能为空')
  })

  it('asks for nothing that cannot be entered here', () => {
    const must = { attributes: { isMust: 1 } } as const
    const options = { ...must, formOptionVoList: [{ identification: '1', value: 'one' }] }
    // `jsonData` maps a choice of the parent to the choices that it offers below: parent "1"
    // offers child "1", and an empty parent offers none.
    const dependency = { formId: 'child', parentFormId: 'parent', formConfigVo: { jsonData: { 1: ['1'] } } }
    const form = useDefinedForm()
    form.fill(
      contents(
        [
          field('fixed', 'text', { ...must, wchecked: false }),
          field('sum', 'formula', must),
          field('parent', 'radio', { ...options, attributes: {} }),
          field('child', 'radio', options),
          field('last', 'text', must),
          field('unplaced', 'text', must),
        ],
        {
          formStyle: {
            content: ['last', 'fixed', 'sum', 'parent', 'child'].map(identification => ({ identification })),
          },
          formSetVo: { id: '1', dataJson: JSON.stringify({ formDependVoList: [dependency] }) },
        },
      ),
    )
    expect(form.complaint()).toBe('[last]不能为空')
    // Only with this one filled does the empty complaint prove that the others are skipped: one is
    // not editable, one is a formula, one has no option on offer, and one is missing from the
    // layout.
    form.entryById('last')!.defineFormContent = 'x'
    expect(form.complaint()).toBe('')
    form.entryById('parent')!.defineFormContent = '1'
    // The parent now offers option "1", so the child can be answered and its own `isMust` takes
    // effect.
    expect(form.complaint()).toBe('[child]不能为空')
  })

  it('offers the options of an excerpt as far as the field above is part of it', () => {
    const options = { formOptionVoList: [{ identification: '1', value: 'one' }] }
    const jsonData = { 1: [] }
    const formDependVoList = [
      { formId: 'child', parentFormId: 'elsewhere', formConfigVo: { jsonData } },
      { formId: 'grandchild', parentFormId: 'child', formConfigVo: { jsonData } },
    ]
    const form = useDefinedForm()
    const fields = [field('child', 'radio', options), field('grandchild', 'radio', options)]
    const formSetVo = { id: '1', dataJson: JSON.stringify({ formDependVoList }) }
    const offered = () => fields.map(({ id }) => form.fotmOptionShow(options.formOptionVoList[0]!, id))
    form.fill(contents(fields, { formSetVo }))
    // The parent "elsewhere" is not among the fields, so it counts as holding nothing and the
    // child is offered nothing.
    expect(offered()).toEqual([false, false])
    form.fill(contents(fields, { formSetVo }), { isExcerpt: true })
    // An excerpt drops the dependencies whose parent it lacks, which frees the child. The
    // grandchild's parent is present and still empty, so that restriction stays.
    expect(offered()).toEqual([true, false])
  })

  describe('takes out the choices that the one above them does not offer', () => {
    const link = (parentFormId: string, formId: string, jsonData: object) => ({
      parentFormId,
      formId,
      formConfigVo: { jsonData },
    })
    const { id, dataJson } = settings(when('state', 'closed', 'readonly', 'trade'))
    // The lower link stands first. A single pass in this order would check the brand before the
    // kind has been emptied, and leave a brand without its kind.
    const formDependVoList = [
      link('kind', 'brand', { tea: ['oolong'], milk: ['oat'], parts: ['oat'] }),
      link('trade', 'kind', { food: ['tea', 'milk'], cars: ['parts'] }),
    ]
    const formSetVo = { id, dataJson: JSON.stringify({ ...JSON.parse(dataJson), formDependVoList }) }

    // `defaults` are the default values by field id. Passing a `detailList`, even an empty one,
    // makes the record a stored one, whose choices are not checked on opening.
    async function open(defaults: Record<string, string>, detailList?: object[]) {
      const choice = (id: string, formType: string, ...options: string[]) =>
        field(id, formType, {
          attributes: { defaultValue: defaults[id], isMust: 1 },
          formOptionVoList: options.map(identification => ({ identification, value: identification })),
        })
      const fields = [
        choice('trade', 'radio', 'food', 'cars'),
        choice('kind', 'checkbox', 'tea', 'milk', 'parts'),
        choice('brand', 'radio', 'oolong', 'oat'),
        field('state'),
      ]
      const form = useDefinedForm()
      form.fill(contents(fields, { formSetVo, detailList }))
      const [trade, kind, brand, state] = form.entries.value as [FormEntry, FormEntry, FormEntry, FormEntry]
      const values = () => [trade, kind, brand].map(entry => entry.defineFormContent)
      return { form, trade, kind, brand, state, values }
    }

    // Without a trade, "tea" is not offered, and with it goes "oolong". "cars" offers only
    // "parts", with the same result. "food", "tea" and "oolong" fit together and stay. An emptied
    // checkbox holds a list, an emptied radio a string.
    it.each([
      [{ kind: 'tea', brand: 'oolong' }, ['', [], '']],
      [{ trade: 'cars', kind: 'tea', brand: 'oolong' }, ['cars', [], '']],
      [{ trade: 'food', kind: 'tea', brand: 'oolong' }, ['food', ['tea'], 'oolong']],
    ])('when a new record opens: %j', async (defaults, values) => {
      expect((await open(defaults)).values()).toEqual(values)
    })

    it('until that is filled in: what nobody has touched starts from its default then', async () => {
      const { form, trade, brand, values } = await open({ kind: 'tea', brand: 'oolong' })
      // Only the trade is suggested, but the kind returns to its default and then the brand does:
      // the choices added to the changes are visited in the same loop, so the reset runs down the
      // chain.
      form.suggestValues(new Map([[trade, 'food']]))
      expect(values()).toEqual(['food', ['tea'], 'oolong'])
      // Emptying the brand is an entry of the user's too. From here on it is no longer reset to
      // its default, while the untouched kind still is.
      form.setValue(brand, '')
      form.suggestValues(new Map([[trade, 'cars']]))
      form.suggestValues(new Map([[trade, 'food']]))
      expect(values()).toEqual(['food', ['tea'], ''])
    })

    it('when that changes, by the user or by the screen, and asks for them anew', async () => {
      const { form, trade, kind, brand, state, values } = await open({ trade: 'food', kind: 'tea' })
      form.setValue(brand, 'oolong')
      // locked, it counts as empty, and still tells what may stand below it
      form.setValue(state, 'closed')
      form.setValue(state, '')
      expect(values()).toEqual(['food', ['tea'], 'oolong'])
      // The kind comes before the trade on purpose of the check: both values are written before
      // any choice is judged, so "parts" is measured against "cars" and not against the old
      // "food". The brand "oolong" does not go with "parts" and is taken out, although the user
      // entered it.
      form.suggestValues(
        new Map<FormEntry, unknown>([
          [kind, ['parts']],
          [trade, 'cars'],
        ]),
      )
      expect(values()).toEqual(['cars', ['parts'], ''])
      expect(form.complaint()).toBe('[brand]不能为空')
      form.setValue(brand, 'oat')
      // "food" does not offer "parts", so the kind is emptied, and the brand "oat" follows in the
      // same call.
      form.setValue(trade, 'food')
      expect(values()).toEqual(['food', [], ''])
    })

    it('of a stored record once the user changes that', async () => {
      // The stored values contradict the dependencies, as "cars" offers neither "tea" nor "milk".
      // They still have to survive opening.
      const stored = Object.entries({ trade: 'cars', kind: '["tea","milk"]', brand: 'oolong' })
      const detailList = stored.map(([defineFormId, defineFormContent]) => ({
        defineFormId,
        defineFormContent,
      }))
      const { form, kind, state, values } = await open({}, detailList)
      form.setValue(state, 'closed')
      // `setFieldValue` checks the choices without naming a changed field, and for a stored record
      // that check ends at once. The `setValue` before it looks only below the state, where
      // nothing depends.
      form.setFieldValue('state', '')
      expect(values()).toEqual(['cars', ['tea', 'milk'], 'oolong'])
      // Only what stands below the changed field is judged: "oolong" goes because "milk" offers
      // "oat" alone, while "milk" itself stays under "cars".
      form.setValue(kind, ['milk'])
      expect(values()).toEqual(['cars', ['milk'], ''])
    })
  })

  it('marks the row of an address for each of its levels, and leaves out a level that a rule hides', () => {
    const levels = ['country', 'province', 'city'].map(level =>
      field(level, level, { parentSystemField: 'address', attributes: { isMust: 1 } }),
    )
    const form = useDefinedForm()
    form.fill({
      defineFormList: [field('box', 'region_location'), ...levels, field('a')],
      formStyle: {
        content: [
          {
            identification: 'box',
            id: 'region_location',
            children: levels.map(({ identification = '' }) => ({ identification })),
          },
        ],
      },
      formSetVo: settings(when('a', '1', 'show', 'city')),
    })
    form.entryById('country')!.defineFormContent = '100000'
    expect(form.complaint()).toBe('[province]不能为空')
    // The province is what is missing, but the mark sits on the country, the first level of the
    // shared row, and `faultOf` answers there for the whole row.
    expect(form.entries.value.filter(({ marked }) => marked).map(entry => entry.defineFormId)).toEqual([
      'country',
    ])
    expect(form.faultOf(form.entryById('country')!)).toBe('[province]不能为空')
    form.entryById('province')!.defineFormContent = '330000'
    // The city is still empty and mandatory, but hidden, because a is not "1".
    expect(form.complaint()).toBe('')
  })

  it('keeps what a stored record holds, but sends a hidden value empty, pictures and all', () => {
    const form = useDefinedForm()
    const detailList = [{ id: '1', defineFormId: 'b', defineFormContent: 'kept' }]
    const formSetVo = settings(when('a', '1', 'show', 'b'))
    // `noCleanUp` spares the values of locked fields, not of hidden ones, so b must still be sent
    // empty.
    form.fill(contents([field('a'), field('b', 'rich_text')], { detailList, formSetVo }), {
      noCleanUp: true,
    })
    // Pictures are joined on separately from the text, so they need their own check that the entry
    // is not muted.
    form.entryById('b')!.richImgContent = ['<img src="x">']
    expect(form.valueOf('b')).toBe('kept')
    expect(form.toSend()[1]!.defineFormContent).toBe('')
  })

  it('takes the newest settings for a new record, and those of its own for a stored one', async () => {
    const find = vi
      .spyOn(systemApi, 'getFormSetFindNew')
      .mockResolvedValue({ code: 200, success: 0, data: settings(when('a', '1', 'show', 'b')) })
    const form = useDefinedForm()
    form.fill(contents([field('a'), field('b')]))
    await form.askSettings('contacts')
    expect(find).toHaveBeenCalledWith({ templateId: '', objectType: 'contacts' })
    expect(form.entryById('b')!.show).toBe(false)

    form.fill(contents([field('a')]))
    // Deliberately not awaited: the form is filled anew while this request is under way. Its
    // answer is dropped because the fields are no longer those it was asked for, and the next call
    // sends nothing as the settings have an id, which leaves two requests in total.
    const late = form.askSettings('contacts')
    form.fill(contents([field('a')], { formSetVo: { id: 'own' } }))
    await Promise.all([late, form.askSettings('contacts')])
    expect(find).toHaveBeenCalledTimes(2)
    expect(form.settings.value).toEqual({ id: 'own' })
  })

  it('fills in for the user, but not over what the user has entered', () => {
    const form = useDefinedForm()
    form.fill(contents([field('name'), field('phone'), field('city')]))
    const [name, phone, city] = form.entries.value
    form.setValue(name!, 'Li')
    form.setValue(city!, 'Suzhou')
    // A field that the user has emptied again is free for suggestions, unlike the name, which
    // still holds an entry.
    form.setValue(city!, '')
    form.suggestValues(new Map(form.entries.value.map(entry => [entry, 'mapped'])))
    // The phone holds only a suggestion, so a later one may replace it.
    form.suggestValues(new Map([[phone!, 'mapped again']]))
    expect(form.entries.value.map(entry => entry.defineFormContent)).toEqual(['Li', 'mapped again', 'mapped'])
  })
})
