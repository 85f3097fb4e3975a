/**
 * Everything the sample server remembers. Browsers with a cookie `world` of their own get a world of their
 * own, so that tests can run side by side.
 */
import { createCompany, type Company, type User } from './company.ts'
import type { Puzzle } from './captcha.ts'
import type { StoredFile } from './files.ts'
import type { Notice } from './seeds/notices.ts'
import { PASSWORD } from './people.ts'
import { createIds, createRandom } from './random.ts'
import { companySeeds } from './seeds/companies.ts'

/** What the server does with the next requests to a path in place of answering them. */
export interface Disturbance {
  /** With or without `/api`; a `*` at the end stands for any rest. */
  path: string
  method?: string
  /** How many requests it meets; 1 unless told otherwise. */
  times: number
  /** Milliseconds before the request is dealt with. */
  delay?: number
  /** The connection breaks: before the request is dealt with, or only its reply is lost. */
  drop?: 'request' | 'reply'
  /** Status of the HTTP reply. */
  http?: number
  /** The body, over that of a failure. */
  reply?: Record<string, unknown>
}

export interface SeenRequest {
  method: string
  url: string
  headers: Record<string, string>
  body: string
}

/** An open socket of the app. */
interface Listener {
  userId: string
  emit(event: string, payload: unknown): void
}

export class World {
  companies!: Company[]
  /** By phone number; whoever is not in it has the common one. */
  passwords!: Map<string, string>
  /** SMS codes that were sent, by phone number. */
  codes!: Map<string, string>
  endedTokens!: Set<string>
  puzzles!: Map<string, Puzzle>
  /** What the app shows for a solved puzzle, good for one request. */
  solved!: Set<string>
  /** Where the gap of every puzzle is; anywhere unless set. */
  fixedGap?: number
  /** By id or, for pictures, by path. */
  files!: Map<string, StoredFile>
  /** By the id of the user whom they are for. */
  notices!: Map<string, Notice[]>
  disturbances!: Disturbance[]
  seen!: SeenRequest[]
  readonly listeners = new Set<Listener>()
  readonly random = createRandom(20)
  readonly newId = createIds(0)

  constructor() {
    this.reset()
  }

  reset(): void {
    this.companies = companySeeds.map((seed, index) => createCompany(seed, index + 1))
    this.passwords = new Map()
    this.codes = new Map()
    this.endedTokens = new Set()
    this.puzzles = new Map()
    this.solved = new Set()
    this.fixedGap = undefined
    this.files = new Map()
    this.notices = new Map()
    this.disturbances = []
    this.seen = []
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

  passwordOf(phone: string): string {
    return this.passwords.get(phone) ?? PASSWORD
  }
}

export type Worlds = ReturnType<typeof createWorlds>

/** A long run of tests leaves many worlds behind; the oldest are forgotten. */
const MOST_WORLDS = 60

export function createWorlds() {
  const worlds = new Map<string, World>([['', new World()]])
  return {
    /** The world named in a request's cookies. */
    of(cookies: string | undefined): World {
      const name = cookies?.match(/(?:^|;\s*)world=([^;]*)/)?.[1] ?? ''
      let world = worlds.get(name)
      if (!world) worlds.set(name, (world = new World()))
      if (worlds.size > MOST_WORLDS) worlds.delete([...worlds.keys()][1]!)
      return world
    },
  }
}
