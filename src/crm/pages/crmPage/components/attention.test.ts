import { expect, it } from 'vitest'
import { splitAttention, toTickerText } from './attention'

it.each([
  ['A<b>[B]</b>C<br/>D E F', ['A', '【B】', 'C', 'D', 'E', 'F'], ['A', '【B】', 'CD E F']],
  ['A[B]<br/>D', ['A', '【B】', '', 'D', '', ''], ['A', '【B】', 'D']],
  ['<b>[x &lt;b&gt; &amp; y]</b>', ['', '【x <b> & y】', '', '', '', ''], ['', '【x <b> & y】', '']],
  ['<b>[垫片 5<D<8 A&B]</b>D', ['', '【垫片 5<D<8 A&B】', 'D', '', '', ''], ['', '【垫片 5<D<8 A&B】', 'D']],
  ['nobody is named', ['nobody is named', '', '', '', '', ''], ['nobody is named', '', '']],
  [undefined, ['', '', '', '', '', ''], ['', '', '']],
])('reads %s', (content, pieces, ticker) => {
  expect(splitAttention({ id: '1', content })).toEqual(pieces)
  expect(toTickerText({ id: '1', content })).toEqual(ticker)
})
