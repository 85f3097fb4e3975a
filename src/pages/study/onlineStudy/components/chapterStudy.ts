/**
 * A chapter under study. How far the user is with it is told to the server every ten seconds; the minutes are
 * counted there, and here for the user to see.
 */
import { onBeforeUnmount, reactive, watch } from 'vue'
import { systemApi } from '@/api/system'
import { bySuccess } from '@/common/reply'
import { isSignedIn } from '@/common/session'
import { loadable } from '@/mixins/server/loaded'
import { useTellChange } from '@/mixins/server/recordChanges'
import { useScreen } from '@/shell/screen'
import { orNothing } from '@/util/requests'
import { isStillHere, signInOf } from '@/util/signIns'
import { showToast } from '@/util/toasts'
import { isLearned, type Chapter } from './chapters'

const REPORT_TIME = 10_000
const REPORTS_A_MINUTE = 6

/** A note that is being written; the id is that of the one that is changed. */
export interface NoteDraft {
  id: string
  content: string
}

export function useChapterStudy() {
  const { query, setQuery } = useScreen()
  const tellChange = useTellChange()
  const own = signInOf('staff')

  const study = reactive({
    id: query.id ?? '',
    /** Per cent of the recording that was played. */
    rate: 0,
    minutes: 0,
  })
  const chapter = loadable(() => systemApi.examstudyCoursePartPaperLearn<Chapter>(study.id), {
    succeeded: bySuccess,
  })
  const chapters = loadable(
    () => systemApi.studyCoursePartLearnList<Chapter[]>({ courseId: chapter.data?.courseId }),
    { keeps: true },
  )

  /** Nobody waits for it: a lost connection is not told, and the next one tells as much. */
  async function report(): Promise<void> {
    if (!chapter.data || !isSignedIn() || !isStillHere('staff', own)) return
    const mark = { id: study.id, mobileRate: study.rate, endTime: Date.now() }
    await orNothing(systemApi.updateLearnRecord(mark, { quiet: true }))
  }

  watch(
    () => chapter.data,
    (data, _before, onCleanup) => {
      if (!data) return
      study.rate = data.learnRecord?.mobileRate ?? 0
      study.minutes = data.learnRecord?.learnMinute ?? 0
      void chapters.load()

      let reports = 0
      let isCounting = !isLearned(data)
      const timer = setInterval(() => {
        void report()
        if (++reports % REPORTS_A_MINUTE || !isCounting) return
        study.minutes++
        isCounting = study.minutes < (data.learnTime ?? Infinity)
        if (!isCounting) showToast('此章节课程已学习完毕！')
      }, REPORT_TIME)
      onCleanup(() => clearInterval(timer))
    },
  )

  function open(id: string): void {
    const told = report()
    study.id = id
    setQuery({ ...query, id })
    // what is played on would count for the next one
    chapter.data = undefined
    chapter.state = 'loading'
    void told.then(chapter.load)
  }
  void chapter.load()

  onBeforeUnmount(() => void report().then(() => tellChange()))

  const drafts: Record<string, NoteDraft> = {}
  /** Stays until it is saved, whatever else the screen shows meanwhile. */
  const draftOf = (chapterId: string) => (drafts[chapterId] ??= reactive({ id: '', content: '' }))

  return { study, chapter, chapters, open, draftOf }
}
