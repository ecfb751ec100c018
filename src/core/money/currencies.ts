/** Every currency the system knows, in alphabetical order. */
export const ALL_CURRENCIES: readonly string[] = words(`
  AED AFN ALL AMD ANG AOA ARS AUD AWG AZN BAM BBD BDT BGN BHD BIF BMD BND BOB BOV BRL BSD BTN BWP
  BYN BZD CAD CDF CHE CHF CHW CLF CLP CNY COP COU CRC CUC CUP CVE CZK DJF DKK DOP DZD EGP ERN ETB
  EUR FJD FKP GBP GEL GHS GIP GMD GNF GTQ GYD HKD HNL HTG HUF IDR ILS INR IQD IRR ISK JMD JOD JPY
  KES KGS KHR KMF KPW KRW KWD KYD KZT LAK LBP LKR LRD LSL LYD MAD MDL MGA MKD MMK MNT MOP MRU MUR
  MVR MWK MXN MXV MYR MZN NAD NGN NIO NOK NPR NZD OMR PAB PEN PGK PHP PKR PLN PYG QAR RON RSD RUB
  RWF SAR SBD SCR SDG SEK SGD SHP SLE SOS SRD SSP STN SVC SYP SZL THB TJS TMT TND TOP TRY TTD TWD
  TZS UAH UGX USD USN UYI UYU UYW UZS VED VES VND VUV WST XAF XCD XCG XDR XOF XPF XSU XUA YER ZAR
  ZMW ZWG
`)

/** The currencies offered first. */
export const FREQUENT_CURRENCIES: readonly string[] = ['RSD', 'EUR', 'USD', 'KZT', 'RUB', 'TRY']

/** Not offered for a new choice, and without an automatic rate. */
export const CURRENCIES_HIDDEN_FOR_NEW: ReadonlySet<string> = new Set(
  words('BOV CHE CHW COU USN UYI UYW XSU XUA'),
)

/** Offered, but only with a rate that the user sets. */
export const CUSTOM_RATE_ONLY_CURRENCIES: ReadonlySet<string> = new Set(['CUC', 'VED'])

/** Currencies whose published rates are not to be trusted. */
export const AUTO_RATE_DISABLED: ReadonlySet<string> = new Set(['BWP', 'CUP', 'IRR', 'SDG'])

/** Not offered for a new choice, though automatic rates apply. */
export const HIDDEN_FOR_NEW_WITH_RATE: ReadonlySet<string> = new Set(['CLF'])

const REGION_CURRENCY: ReadonlyMap<string, string> = new Map(
  words(`
    AD:EUR AE:AED AL:ALL AM:AMD AR:ARS AT:EUR AU:AUD AZ:AZN BA:BAM BE:EUR BG:EUR BR:BRL BY:BYN
    CA:CAD CH:CHF CN:CNY CY:EUR CZ:CZK DE:EUR DK:DKK EE:EUR EG:EGP ES:EUR FI:EUR FR:EUR GB:GBP
    GE:GEL GR:EUR HK:HKD HR:EUR HU:HUF ID:IDR IE:EUR IL:ILS IN:INR IS:ISK IT:EUR JP:JPY KG:KGS
    KR:KRW KZ:KZT LI:CHF LT:EUR LU:EUR LV:EUR MC:EUR MD:MDL ME:EUR MK:MKD MT:EUR MX:MXN NL:EUR
    NO:NOK NZ:NZD PL:PLN PT:EUR RO:RON RS:RSD RU:RUB SE:SEK SG:SGD SI:EUR SK:EUR SM:EUR TH:THB
    TJ:TJS TR:TRY UA:UAH US:USD UZ:UZS VA:EUR VN:VND XK:EUR ZA:ZAR
  `).map((pair): [string, string] => [pair.slice(0, 2), pair.slice(3)]),
)

const REGION_ZONES = {
  RU:
    'Europe/Moscow Europe/Kaliningrad Europe/Samara Europe/Volgograd Europe/Saratov ' +
    'Europe/Ulyanovsk Europe/Astrakhan Europe/Kirov Asia/Yekaterinburg Asia/Omsk ' +
    'Asia/Novosibirsk Asia/Barnaul Asia/Tomsk Asia/Novokuznetsk Asia/Krasnoyarsk ' +
    'Asia/Irkutsk Asia/Chita Asia/Yakutsk Asia/Vladivostok Asia/Sakhalin Asia/Magadan ' +
    'Asia/Kamchatka',
  KZ: 'Asia/Almaty Asia/Qostanay Asia/Qyzylorda Asia/Aqtobe Asia/Aqtau Asia/Atyrau Asia/Oral',
  US:
    'America/New_York America/Chicago America/Denver America/Phoenix America/Los_Angeles ' +
    'America/Anchorage Pacific/Honolulu',
  CY: 'Europe/Nicosia Asia/Nicosia',
  UA: 'Europe/Kyiv Europe/Kiev',
  UZ: 'Asia/Tashkent Asia/Samarkand',
  RS: 'Europe/Belgrade',
  ME: 'Europe/Podgorica',
  BA: 'Europe/Sarajevo',
  MK: 'Europe/Skopje',
  HR: 'Europe/Zagreb',
  SI: 'Europe/Ljubljana',
  HU: 'Europe/Budapest',
  RO: 'Europe/Bucharest',
  BG: 'Europe/Sofia',
  AL: 'Europe/Tirane',
  TR: 'Europe/Istanbul',
  AT: 'Europe/Vienna',
  BE: 'Europe/Brussels',
  DE: 'Europe/Berlin',
  EE: 'Europe/Tallinn',
  ES: 'Europe/Madrid',
  FI: 'Europe/Helsinki',
  FR: 'Europe/Paris',
  GR: 'Europe/Athens',
  IE: 'Europe/Dublin',
  IT: 'Europe/Rome',
  LT: 'Europe/Vilnius',
  LU: 'Europe/Luxembourg',
  LV: 'Europe/Riga',
  MT: 'Europe/Malta',
  NL: 'Europe/Amsterdam',
  PT: 'Europe/Lisbon',
  SK: 'Europe/Bratislava',
  GB: 'Europe/London',
  CH: 'Europe/Zurich',
  PL: 'Europe/Warsaw',
  CZ: 'Europe/Prague',
  SE: 'Europe/Stockholm',
  NO: 'Europe/Oslo',
  DK: 'Europe/Copenhagen',
  IS: 'Atlantic/Reykjavik',
  BY: 'Europe/Minsk',
  MD: 'Europe/Chisinau',
  GE: 'Asia/Tbilisi',
  AM: 'Asia/Yerevan',
  AZ: 'Asia/Baku',
  KG: 'Asia/Bishkek',
  TJ: 'Asia/Dushanbe',
  AE: 'Asia/Dubai',
  IL: 'Asia/Jerusalem',
}

/** The region of each known time zone. */
export const TIMEZONE_REGION: ReadonlyMap<string, string> = new Map(
  Object.entries(REGION_ZONES).flatMap(([region, zones]) =>
    words(zones).map((zone): [string, string] => [zone, region]),
  ),
)

const KNOWN_CURRENCIES = new Set(ALL_CURRENCIES)

/** Whether the code, in any case, is one of `ALL_CURRENCIES`. */
export function isKnownCurrency(code: string): boolean {
  return KNOWN_CURRENCIES.has(code.toUpperCase())
}

/** The device's currency when the system knows it, else the dollar. */
export function defaultMainCurrency(code?: string | null): string {
  return code && isKnownCurrency(code) ? code.toUpperCase() : 'USD'
}

/** Whether published rates serve the currency. */
export function hasAutoRate(code: string): boolean {
  const upper = code.toUpperCase()
  return !(
    CURRENCIES_HIDDEN_FOR_NEW.has(upper) ||
    CUSTOM_RATE_ONLY_CURRENCIES.has(upper) ||
    AUTO_RATE_DISABLED.has(upper)
  )
}

/** Whether the currency takes only a rate that the user sets. */
export function manualRateOnly(code: string): boolean {
  return !hasAutoRate(code)
}

/** The currencies to choose from; the current choice stays even when it is no longer offered. */
export function currenciesForNew(current?: string | null): string[] {
  const kept = current?.toUpperCase()
  return ALL_CURRENCIES.filter(
    (code) =>
      code === kept || !(CURRENCIES_HIDDEN_FOR_NEW.has(code) || HIDDEN_FOR_NEW_WITH_RATE.has(code)),
  )
}

/** The currency of a region such as "RS". */
export function currencyForRegion(region?: string | null): string | undefined {
  return region ? REGION_CURRENCY.get(region.toUpperCase()) : undefined
}

/** The region of a time zone such as "Europe/Belgrade". */
export function regionForTimeZone(timeZone?: string | null): string | undefined {
  return timeZone ? TIMEZONE_REGION.get(timeZone) : undefined
}

/** The interface language for a device language tag. */
export function defaultLocale(tag?: string | null): 'ru' | 'en' {
  return /^ru(-|$)/.test(tag?.toLowerCase() ?? '') ? 'ru' : 'en'
}

function words(list: string): string[] {
  return list.trim().split(/\s+/)
}
