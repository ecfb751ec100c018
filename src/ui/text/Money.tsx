import {
  type AmountMinor,
  currencyCode,
  formatMoney,
  formatMoneyParts,
  NBSP,
  signedAmount,
  splitFraction,
} from '@/core'
import { type DateLocale, localeOf, useLanguage } from '@/i18n'
import { Box, type ColorToken, type TextSize, Txt, type TxtProps, textStyleOf } from '../layer'
import { useRowStacked } from '../theme/useRowStacked'
import { useFitText } from './fitText'

export type MoneyType = 'income' | 'expense' | 'transfer'
export type MoneyTone = MoneyType | 'muted' | 'planned' | 'neutral'

const COLORS: Readonly<Record<MoneyTone, ColorToken>> = {
  income: '$successText',
  expense: '$dangerText',
  transfer: '$transferText',
  muted: '$textSecondary',
  planned: '$plannedText',
  neutral: '$color',
}

/** The tone of an amount: nothing is always muted, else the caller's choice or the movement's. */
function moneyTone(
  shown: AmountMinor,
  type: MoneyType | undefined,
  tone: MoneyTone | undefined,
): MoneyTone {
  return shown === 0 ? 'muted' : (tone ?? type ?? 'neutral')
}

export interface MoneyProps {
  amount: AmountMinor
  currency: string
  /** The kind of movement; chooses sign and colour. */
  type?: MoneyType | undefined
  /** The side from which a transfer is seen. */
  perspective?: 'source' | 'destination'
  /** Signs the amount by its type. */
  signed?: boolean
  /** Shows "+" before a positive amount also without a type. */
  explicitSign?: boolean
  size?: TextSize
  /** Keeps to one line and shrinks to the width. */
  fit?: boolean
  /** Draws the fraction and the code smaller than the whole part. */
  heroSplit?: boolean
  strong?: boolean
  /** The same amount in the main currency, for a second line. */
  amountMain?: AmountMinor | null | undefined
  mainCurrency?: string | null | undefined
  tone?: MoneyTone | undefined
  color?: ColorToken | undefined
  /** "end" where amounts stand below one another at the right edge. */
  align?: 'start' | 'end'
  /** Leaves the currency out where the amounts around it name it. */
  bare?: boolean
  /** Lets the currency go below the number where there is no room beside it. */
  wrap?: boolean
  testID?: string | undefined
}

/** A named text style brings its own weight and spacing; a bare size is drawn semi-bold. */
function lineStyle(size: TextSize, strong: boolean): TxtProps {
  if (typeof size === 'number' || /^\$\d/.test(size)) {
    return { size: textStyleOf(size).size, fontWeight: '600' }
  }
  return { size, ...(strong && { fontWeight: '600' }) }
}

/** An amount shown as a figure. */
export function Money({
  amount,
  currency,
  type,
  perspective = 'source',
  signed = false,
  explicitSign = false,
  size = '$moneyM',
  fit = false,
  heroSplit = false,
  strong = false,
  amountMain,
  mainCurrency,
  tone,
  color,
  align = 'start',
  bare = false,
  wrap = false,
  testID,
}: MoneyProps) {
  const locale = localeOf(useLanguage())
  // In large text a line may have no room for an amount, which would break in the middle.
  const largeText = useRowStacked()
  const fitting = useFitText(fit || (largeText && !wrap))
  const byType = signed && type !== undefined
  const shown = byType ? signedAmount(amount, type, perspective) : amount
  const sign = byType || explicitSign ? 'always' : 'negative'
  const { number, code } = formatMoneyParts(shown, currency, { locale, sign })
  const codeColor = color ?? '$textSecondary'

  return (
    <Box testID={testID} alignItems={align === 'end' ? 'flex-end' : undefined}>
      <Txt
        family="$mono"
        fontVariant={['tabular-nums']}
        {...lineStyle(size, strong)}
        color={color ?? COLORS[moneyTone(shown, type, tone)]}
        textAlign={align === 'end' ? 'right' : undefined}
        aria-label={heroSplit ? number + NBSP + code : undefined}
        {...fitting}
      >
        {type === 'transfer' && `⇄${NBSP}`}
        {heroSplit ? (
          <HeroSplit number={number} code={code} locale={locale} codeColor={codeColor} />
        ) : (
          <>
            {number}
            {!bare && <Txt color={codeColor}>{(wrap ? ' ' : NBSP) + code}</Txt>}
          </>
        )}
      </Txt>
      <MainAmount amount={amountMain} currency={mainCurrency} shownIn={currency} locale={locale} />
    </Box>
  )
}

/** The whole part at the size of the line around it, fraction and code smaller. */
function HeroSplit({
  number,
  code,
  locale,
  codeColor,
}: {
  number: string
  code: string
  locale: DateLocale
  codeColor: ColorToken
}) {
  const { int, frac } = splitFraction(number, locale)
  return (
    <>
      {int}
      <Txt family="$mono" size="$moneyL">
        {frac}
        <Txt color={codeColor}>{NBSP + code}</Txt>
      </Txt>
    </>
  )
}

function MainAmount({
  amount,
  currency,
  shownIn,
  locale,
}: {
  amount: AmountMinor | null | undefined
  currency: string | null | undefined
  shownIn: string
  locale: DateLocale
}) {
  if (amount == null || !currency || currencyCode(currency) === currencyCode(shownIn)) return null
  return (
    <Txt family="$mono" fontVariant={['tabular-nums']} size="$moneyS" color="$textSecondary">
      {formatMoney(amount, currency, { locale })}
    </Txt>
  )
}
