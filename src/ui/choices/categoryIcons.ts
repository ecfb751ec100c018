import type { LucideIcon } from 'lucide-react-native'
import Baby from 'lucide-react-native/icons/baby'
import Banknote from 'lucide-react-native/icons/banknote'
import Bike from 'lucide-react-native/icons/bike'
import BookOpen from 'lucide-react-native/icons/book-open'
import Briefcase from 'lucide-react-native/icons/briefcase'
import Bus from 'lucide-react-native/icons/bus'
import Cake from 'lucide-react-native/icons/cake'
import Car from 'lucide-react-native/icons/car'
import Coffee from 'lucide-react-native/icons/coffee'
import CreditCard from 'lucide-react-native/icons/credit-card'
import Dumbbell from 'lucide-react-native/icons/dumbbell'
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import Film from 'lucide-react-native/icons/film'
import Fuel from 'lucide-react-native/icons/fuel'
import Gamepad2 from 'lucide-react-native/icons/gamepad-2'
import Gift from 'lucide-react-native/icons/gift'
import GraduationCap from 'lucide-react-native/icons/graduation-cap'
import HandHeart from 'lucide-react-native/icons/hand-heart'
import HeartPulse from 'lucide-react-native/icons/heart-pulse'
import House from 'lucide-react-native/icons/house'
import Key from 'lucide-react-native/icons/key'
import Landmark from 'lucide-react-native/icons/landmark'
import Laptop from 'lucide-react-native/icons/laptop'
import Music from 'lucide-react-native/icons/music'
import PawPrint from 'lucide-react-native/icons/paw-print'
import PiggyBank from 'lucide-react-native/icons/piggy-bank'
import Pill from 'lucide-react-native/icons/pill'
import Pizza from 'lucide-react-native/icons/pizza'
import Plane from 'lucide-react-native/icons/plane'
import Receipt from 'lucide-react-native/icons/receipt'
import Repeat from 'lucide-react-native/icons/repeat'
import Scissors from 'lucide-react-native/icons/scissors'
import Shirt from 'lucide-react-native/icons/shirt'
import ShoppingBasket from 'lucide-react-native/icons/shopping-basket'
import ShoppingCart from 'lucide-react-native/icons/shopping-cart'
import Smartphone from 'lucide-react-native/icons/smartphone'
import Sofa from 'lucide-react-native/icons/sofa'
import Sparkles from 'lucide-react-native/icons/sparkles'
import Stethoscope from 'lucide-react-native/icons/stethoscope'
import Tag from 'lucide-react-native/icons/tag'
import Ticket from 'lucide-react-native/icons/ticket'
import Users from 'lucide-react-native/icons/users'
import Utensils from 'lucide-react-native/icons/utensils'
import Wallet from 'lucide-react-native/icons/wallet'
import Wifi from 'lucide-react-native/icons/wifi'
import Wine from 'lucide-react-native/icons/wine'
import Wrench from 'lucide-react-native/icons/wrench'
import Zap from 'lucide-react-native/icons/zap'

import {
  type CategoryIconName,
  type CategoryType,
  defaultCategoryIcon,
  isCategoryIconName,
} from './categoryIconNames'

// The names alone load without the drawings, for rules and their tests.
export * from './categoryIconNames'

/** An icon of the icon set. */
export type Glyph = LucideIcon

const GLYPHS: Readonly<Record<CategoryIconName, Glyph>> = {
  'shopping-basket': ShoppingBasket,
  'shopping-cart': ShoppingCart,
  coffee: Coffee,
  utensils: Utensils,
  pizza: Pizza,
  wine: Wine,
  cake: Cake,
  home: House,
  sofa: Sofa,
  zap: Zap,
  wifi: Wifi,
  smartphone: Smartphone,
  key: Key,
  wrench: Wrench,
  car: Car,
  bus: Bus,
  fuel: Fuel,
  bike: Bike,
  plane: Plane,
  'heart-pulse': HeartPulse,
  pill: Pill,
  stethoscope: Stethoscope,
  dumbbell: Dumbbell,
  sparkles: Sparkles,
  scissors: Scissors,
  briefcase: Briefcase,
  laptop: Laptop,
  receipt: Receipt,
  banknote: Banknote,
  wallet: Wallet,
  'piggy-bank': PiggyBank,
  'credit-card': CreditCard,
  landmark: Landmark,
  film: Film,
  'gamepad-2': Gamepad2,
  ticket: Ticket,
  music: Music,
  'book-open': BookOpen,
  'graduation-cap': GraduationCap,
  gift: Gift,
  shirt: Shirt,
  'paw-print': PawPrint,
  baby: Baby,
  'hand-heart': HandHeart,
  repeat: Repeat,
  tag: Tag,
  'more-horizontal': Ellipsis,
  users: Users,
}

/** The glyph of a stored icon name; nothing for any other text. */
function categoryGlyph(name: string | null | undefined): Glyph | undefined {
  return isCategoryIconName(name) ? GLYPHS[name] : undefined
}

/** The glyph that draws a category whatever its record holds. */
export function categoryGlyphFor(
  name: string | null | undefined,
  type?: CategoryType | null,
): Glyph {
  return categoryGlyph(name) ?? GLYPHS[defaultCategoryIcon(type)]
}
