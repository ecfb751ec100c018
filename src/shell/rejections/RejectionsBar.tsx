import { usePathname } from 'expo-router'
import { rejectionsQuery } from '@/data/access/rejections'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useTranslation } from '@/i18n'
import { StatusBanner } from '../dock/StatusBanner'
import { openRejections } from '../navigation/rejections'
import { describeBar } from './rejectionView'
import { useRejectionAnnouncement } from './useRejectionAnnouncement'

/** Tells how many changes the service refused, and leads to them. */
export function RejectionsBar() {
  const { t } = useTranslation()
  const load = useScopedQuery(rejectionsQuery.list)
  const rows = load.status === 'ready' ? load.value : null
  const announced = useRejectionAnnouncement(rows?.map(({ id }) => id) ?? null)
  // The bar also shows on the screen that it leads to.
  const isOpen = usePathname() === '/rejections'
  const sentences = describeBar(rows?.map(({ code }) => code) ?? [])
  return (
    <StatusBanner
      testID="rejections-bar"
      titleTestID="rejections-bar-text"
      tone="danger"
      hidden={sentences.length === 0}
      title={sentences.map((sentence) => sentence(t)).join(' ')}
      announce={announced}
      onPress={() => isOpen || openRejections()}
    />
  )
}
