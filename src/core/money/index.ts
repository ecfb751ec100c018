export * from './crossAmount'
export * from './currencies'
export {
  amountByRate,
  crossRate,
  type Decimal,
  divideHalfEven,
  formatDecimal,
  invertRate,
  invertRateForStorage,
  isStorableRateString,
  mainAmountRoundsToZero,
  parseDecimal,
  parseRateInputString,
  RATE_MAX_FRACTION_DIGITS,
  RATE_MAX_INTEGER_DIGITS,
  RATE_SIGNIFICANT_DIGITS,
  type RateString,
  rateFromAmounts,
  toRateString,
  toSignificant,
} from './decimal'
export {
  type AmountMinor,
  convertMinor,
  convertToMain,
  currencyExponent,
  exceedsMoneyFraction,
  formatMinor,
  fxRateFromString,
  fxRateToString,
  isStorableFxRate,
  type MoneyInputResult,
  moneyFractionDigits,
  parseFxRateInput,
  parseMoneyInput,
  parseToMinor,
  roundHalfEven,
  signedAmount,
} from './money'
export * from './moneyText'
export * from './rates'
