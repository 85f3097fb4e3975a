/*
 * Checks whom `isSignedIn` counts as present once another tab has stored a different token. The
 * steps build on each other, since the stored and adopted tokens carry over.
 */
import { expect, it } from 'vitest'
import { storage } from '@/shell/storage'
import { adoptToken } from '@/util/asker'
import { isSignedIn } from './timers'

function storeInNextTab(newValue: string) {
  const oldValue = storage.text('mobile_token')
  storage.set('mobile_token', newValue)
  // Browsers send no `storage` event to the tab that wrote, so it is dispatched by hand.
  dispatchEvent(new StorageEvent('storage', { key: 'mobile_token', oldValue, newValue }))
}

it('repeats nothing for whoever the next tab has signed in, unless nobody was here or the page goes on with it', () => {
  expect(isSignedIn()).toBe(false)
  storeInNextTab('A')
  expect(isSignedIn()).toBe(true)

  adoptToken('staff')
  storeInNextTab('B')
  expect(isSignedIn()).toBe(false)
  adoptToken('staff')
  expect(isSignedIn()).toBe(true)
})
