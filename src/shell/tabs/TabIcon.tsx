import ChartPie from 'lucide-react-native/icons/chart-pie'
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import House from 'lucide-react-native/icons/house'
import List from 'lucide-react-native/icons/list'
import Zap from 'lucide-react-native/icons/zap'
import type { ColorValue } from 'react-native'
import type { TabName } from '@/platform/screens'
import { iconSize } from '@/ui'

const GLYPHS = { index: House, transactions: List, quick: Zap, budget: ChartPie, more: Ellipsis }

/** The glyph of a tab, in the one size of both navigation bars. */
export function TabIcon({ name, color }: { name: TabName; color: ColorValue }) {
  const Glyph = GLYPHS[name]
  return <Glyph size={iconSize.nav} color={color} />
}
