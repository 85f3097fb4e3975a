/** Knowledge bases with their articles. What is open may be read by everybody who has the link. */
import dayjs from 'dayjs'
import type { Area } from '../admission.ts'
import { textOf, type Call, type StaffCall } from '../call.ts'
import type { Company, User } from '../company.ts'
import { now } from '../crm/store.ts'
import { fileInfo } from '../files/index.ts'
import { sampleFiles } from '../files/seeds.ts'
import { remember } from '../memory.ts'
import { toPage } from '../paging.ts'
import { Refusal } from '../reply.ts'
import { baseSeeds } from './seeds.ts'

/**
 * The ids are drawn while this runs, so everything below relies on remember giving back the same
 * bases for the same company; otherwise an id from one call would be unknown in the next.
 */
const basesOf = remember(({ newId, users }: Company) =>
  baseSeeds.map(({ articles, ...base }, place) => {
    // All ids are drawn before any article is built, because below is the index of the parent in
    // the same list: an article with below 0 gets ids[0] as parentId. Since 0 is a valid index,
    // the check further down is against undefined and not for a falsy value.
    const ids = articles.map(() => newId())
    const id = newId()
    // A personal base belongs to the first user, any other has a falsy owner. Modifiers and
    // creators are dealt out in turn: with 3 users, the base at place 4 gets users[1]. The company
    // must have at least one user, or the lookup of the modifier throws.
    return {
      ...base,
      id,
      owner: base.isPersonal && users[0]!,
      authUserCount: users.length,
      pageCount: articles.length,
      modifierName: users[place % users.length]!.name,
      updateTime: now(),
      articles: articles.map((article, index) => ({
        ...article,
        id: ids[index]!,
        baseId: id,
        parentId: article.below === undefined ? '0' : ids[article.below]!,
        creator: users[index % users.length]!,
      })),
    }
  }),
)
/**
 * Derived from what is built above, so a member added there is known here without a second
 * declaration.
 */
type Base = ReturnType<typeof basesOf>[number]
type Article = Base['articles'][number]

/** What a user has followed and asked for, by the ids of articles and bases. */
const marksOf = remember((_user: User) => ({
  collected: new Map<string, { objectType: number; collectTime: string }>(),
  applied: new Set<string>(),
}))

/**
 * Includes private articles and personal notes. Whoever lists the result for a user has to narrow
 * it down, as articlesFor does by starting from basesFor instead.
 */
const articlesOf = (company: Company) => basesOf(company).flatMap(({ articles }) => articles)

/** The company's, and the user's own notes. */
const basesFor = ({ company, me }: StaffCall) =>
  basesOf(company).filter(({ owner }) => !owner || owner === me)

/** What whoever looks for something comes upon. */
const articlesFor = (call: StaffCall) =>
  basesFor(call)
    .flatMap(({ articles }) => articles)
    .filter(({ isPrivate }) => !isPrivate)
/**
 * Finds a base for every article of the same company, as baseId was copied from the base that
 * holds it. With an article of another company the result would be undefined despite the
 * exclamation mark.
 */
const baseOf = (company: Company, { baseId }: Article) => basesOf(company).find(({ id }) => id === baseId)!

function findArticle(company: Company, id = ''): Article {
  // A missing id becomes the empty string and ends in the same refusal as an unknown one, so
  // callers can count on getting an article.
  const article = articlesOf(company).find(article => article.id === id)
  if (!article) throw new Refusal(500, '知识不存在或已被删除')
  return article
}

/**
 * Whoever follows an open link has no company of their own, so all of them have to be looked
 * through.
 */
const companies = (call: Call) => call.world.companies

/** The base behind an open link, whoever asks for it. */
function openBase(call: Call, id = ''): Base {
  const base = companies(call)
    .flatMap(basesOf)
    .find(base => base.id === id)
  // An unknown id and a base that is not open give the same answer, so the reply does not tell
  // whether the base exists.
  if (!base?.isOpen) throw new Refusal(403, '该知识库未开放')
  return base
}

function openArticle(call: Call, id = ''): [Article, Company] {
  const company = companies(call).find(company => articlesOf(company).some(article => article.id === id))
  if (!company) throw new Refusal(500, '知识不存在或已被删除')
  const article = findArticle(company, id)
  // Called only for its refusal: an article can be reached this way only if its base is open. The
  // company is returned along with the article because the caller has no other way to know it.
  openBase(call, article.baseId)
  return [article, company]
}

/**
 * Takes out the articles and the owner. Otherwise each listed base would carry the full content of
 * its articles and the record of a user.
 */
const shownBase = ({ articles: _articles, owner: _owner, ...base }: Base) => base

/**
 * Starts with the articles whose parentId is "0" and calls itself with the id of each. With B
 * below A the result is A with B in its childrenList, and B with an empty one. The cast is
 * possible because only articles is read.
 */
const treeOf = ({ articles }: Base, parentId = '0'): object[] =>
  articles
    .filter(article => article.parentId === parentId)
    .map(({ id, title }) => ({ id, title, childrenList: treeOf({ articles } as Base, id) }))

function shownArticle(call: Call, company: Company, article: Article, me?: User) {
  const base = baseOf(company, article)
  // The creator is compared by identity, so me has to be the very object from the users of the
  // company and not a copy of it.
  const isAuth = !article.isPrivate || article.creator === me
  // Without me, isCollect is left undefined and isApply is 0, since marks are kept per user. A
  // signed-in reader without the right still gets title and creator, along with isAuth 0 and whom
  // to apply to, but an empty content.
  return {
    id: article.id,
    title: article.title,
    content: isAuth || !me ? article.content : '',
    creatorName: article.creator.name,
    isCollect: me && marksOf(me).collected.has(article.id),
    isOpenBase: base.isOpen,
    uploadFileList: article.hasFiles ? [fileInfo(call.world, sampleFiles[1]!.id)] : [],
    isAuth: isAuth ? 1 : 0,
    isApply: me && marksOf(me).applied.has(article.id) ? 1 : 0,
    applyUserList: [{ id: article.creator.id, name: article.creator.name }],
    knowledgeId: article.id,
    knowledgeName: article.title,
    knowledgeBaseId: base.id,
    knowledgeBaseName: base.name,
  }
}

/**
 * The other articles of the same base, leaving out the article itself and private ones.
 */
const relatedTo = (company: Company, { id, baseId }: Article) =>
  articlesOf(company)
    .filter(other => other.baseId === baseId && other.id !== id && !other.isPrivate)
    .map(({ id, title }) => ({ id, title }))

/** One a week further back than the other. */
const recent = (member: 'recordTime', order: (articles: Article[]) => Article[]) => (call: StaffCall) =>
  order(articlesFor(call)).map((article, index) => ({
    id: article.id,
    title: article.title,
    knowledgeBaseName: baseOf(call.company, article).name,
    [member]: dayjs()
      .subtract(index * 4, 'day')
      .format('YYYY-MM-DD HH:mm:ss'),
  }))

function collected({ company, me }: StaffCall) {
  // The list keeps the order in which things were first collected. Collecting something again
  // renews its time but not its place, as a Map leaves an existing key where it is.
  return [...marksOf(me).collected].map(([objectId, { objectType, collectTime }]) => {
    const article = articlesOf(company).find(({ id }) => id === objectId)
    // What was collected may be an article or a base, so the id is tried as an article first. For
    // a base, its own name serves as title too; an id that fits neither leaves both names
    // undefined.
    const base = article ? baseOf(company, article) : basesOf(company).find(({ id }) => id === objectId)
    return {
      id: objectId,
      objectId,
      objectType,
      collectTime,
      title: article?.title ?? base?.name,
      knowledgeBaseName: base?.name,
    }
  })
}

function search(call: StaffCall) {
  const q = textOf(call.fields.q)
  // Works on articlesFor, so private articles and the notes of others are never found. Upper and
  // lower case count as different, and an empty search text finds everything.
  return articlesFor(call)
    .filter(({ title, content }) => (title + content).includes(q))
    .map(({ id, title }) => ({ id, title }))
}

const page = (isPersonal: boolean) => (call: StaffCall) => {
  // Made once for shared and once for personal bases. A shared base has a falsy owner that need
  // not be false itself, hence Boolean before the comparison. Bases of other users are already
  // gone through basesFor.
  const found = toPage(
    basesFor(call).filter(base => Boolean(base.owner) === isPersonal),
    call,
  )
  return { ...found, records: found.records.map(shownBase) }
}

/**
 * The routes for everybody have no user, and each of them goes through openBase or openArticle,
 * which refuse what is not open. A new one there has to do the same. The staff routes look only in
 * the caller's own company. Collecting and its cancelling use void, so that the Map or boolean
 * they would return does not end up in the reply.
 */
export const knowledge: Area = {
  everybody: {
    'GET /app/knowledge/open/base/:id': call => shownBase(openBase(call, call.path.id)),
    'POST /app/knowledge/open/listTree': call => treeOf(openBase(call, textOf(call.fields.knowledgeBaseId))),
    'POST /app/knowledge/open/relationListById': call => {
      // The id comes from the query although this is a POST; the staff route of the same name does
      // likewise.
      const [article, company] = openArticle(call, call.query.id)
      return relatedTo(company, article)
    },
    'GET /app/knowledge/open/:id': call => {
      const [article, company] = openArticle(call, call.path.id)
      // No user is passed on, so the reply has no marks of following or applying.
      return shownArticle(call, company, article)
    },
  },
  staff: {
    'POST /app/knowledgeBase/auth/page': page(false),
    'POST /app/knowledgeBase/page': page(true),
    'GET /app/knowledgeBase/auth/:id': ({ company, path }) => {
      const base = basesOf(company).find(({ id }) => id === path.id)
      if (!base) throw new Refusal(500, '知识库不存在或已被删除')
      return shownBase(base)
    },
    'POST /app/knowledge/listTree': ({ company, fields }) => {
      // An unknown base gives an empty tree here, whereas asking for the base itself is refused.
      const base = basesOf(company).find(({ id }) => id === fields.knowledgeBaseId)
      return base ? treeOf(base) : []
    },
    'GET /app/knowledge/auth/:id': call =>
      shownArticle(call, call.company, findArticle(call.company, call.path.id), call.me),
    'POST /app/knowledge/relationListById': ({ company, query }) =>
      relatedTo(company, findArticle(company, query.id)),
    'POST /app/knowledge/list': search,
    'POST /app/knowledge/read/list': recent('recordTime', articles => articles),
    'POST /app/knowledge/part/list': recent('recordTime', articles => articles.slice(0, 2)),
    'POST /app/knowledge/create/list': recent('recordTime', articles => articles.slice(-2)),
    'POST /app/knowledge/collect/list': collected,
    'POST /app/knowledgeCollectRecord': ({ me, fields }) =>
      void marksOf(me).collected.set(textOf(fields.objectId), {
        objectType: Number(fields.objectType),
        collectTime: now(),
      }),
    'POST /app/knowledgeCollectRecord/cancel': ({ me, fields }) =>
      void marksOf(me).collected.delete(textOf(fields.objectId)),
    'POST /app/knowledgeApplyAuth/apply': ({ company, me, fields }) => {
      const id = textOf(fields.objectId)
      // The id may be that of an article or of a whole base. For a base with 5 articles, all 5 are
      // marked as asked for, and an unknown id marks nothing without a refusal. The mark shows up
      // as isApply and leaves isAuth as it was.
      const wanted = articlesOf(company).filter(article => article.id === id || article.baseId === id)
      for (const article of wanted) marksOf(me).applied.add(article.id)
    },
  },
}
