import { expect, it } from 'vitest'
import { splitAttention, toTickerText } from './attention'

it.each([
  ['A<b>[B]</b>C<br/>D E F', ['A', '【B】', 'C', 'D', 'E', 'F'], ['A', '【B】', 'CD E F']],
  ['A[B]<br/>D', ['A', '【B】', '', 'D', '', ''], ['A', '【B】', 'D']],
  ['[x &lt;b&gt; &amp; y]', ['', '【x <b> & y】', '', '', '', ''], ['', '【x <b> & y】', '']],
  ['nobody is named', ['nobody is named', '', '', '', '', ''], ['nobody is named', '', '']],
  [undefined, ['', '', '', '', '', ''], ['', '', '']],
])('reads %s', (content, pieces, ticker) => {
  expect(splitAttention({ id: '1', content })).toEqual(pieces)
  expect(toTickerText({ id: '1', content })).toEqual(ticker)
})
