import { OtherMainNote } from '@/ui/states/OtherMainNote'
import type { QuickQueryItem } from './quickAnswers'

/** Tells what the answers have to leave out; all of them come from one budget. */
export function AnswersNote({ items }: { items: readonly QuickQueryItem[] }) {
  for (const { answer } of items) {
    if (answer.status === 'answered') {
      return <OtherMainNote count={answer.otherMain} currency={answer.currency} />
    }
  }
  return null
}
