/**
 * The sample companies, and who has the app open. Browsers with a cookie `world` of their own get a world of
 * their own, so that tests can run side by side.
 */
import { createCompany, type Company, type User } from './company.ts'
import { createIds, createRandom } from './random.ts'
import { companySeeds } from './staff/seeds/companies.ts'

/** An open socket of the app. */
interface Listener {
  userId: string
  emit(event: string, payload: unknown): void
}

export class World {
  readonly companies: Company[] = companySeeds.map((seed, index) => createCompany(seed, index + 1))
  readonly random = createRandom(20)
  readonly newId = createIds(0)
  /** Signed out of. */
  readonly endedTokens = new Set<string>()
  /** Outlive a reset. */
  readonly listeners: Set<Listener>
  /** Puts a new world in the place of this one. */
  readonly reset: () => void

  constructor(listeners: Set<Listener>, reset: () => void) {
    this.listeners = listeners
    this.reset = reset
  }

  get users(): User[] {
    return this.companies.flatMap(company => company.users)
  }

  usersOf(phone: string): User[] {
    return this.users.filter(user => user.phone === phone)
  }

  companyOf(user: User): Company {
    return this.companies.find(company => company.id === user.companyId)!
  }
}

export type Worlds = ReturnType<typeof createWorlds>

/** A long run of tests leaves many worlds behind; the oldest are forgotten. */
const MOST_WORLDS = 60

export function createWorlds() {
  const worlds = new Map<string, World>()
  function open(name: string, listeners = new Set<Listener>()): World {
    const world = new World(listeners, () => open(name, listeners))
    worlds.set(name, world)
    return world
  }
  open('')
  return {
    /** The world named in a request's cookies. */
    of(cookies: string | undefined): World {
      const name = cookies?.match(/(?:^|;\s*)world=([^;]*)/)?.[1] ?? ''
      const world = worlds.get(name) ?? open(name)
      if (worlds.size > MOST_WORLDS) worlds.delete([...worlds.keys()][1]!)
      return world
    },
  }
}
