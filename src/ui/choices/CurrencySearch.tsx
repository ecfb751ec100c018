import { useState } from 'react'
import { currenciesForNew } from '@/core'
import { useTranslation } from '@/i18n'
import { ChoiceGroup } from '../controls/ChoiceGroup'
import { Field } from '../fields/Field'
import { Box } from '../layer'
import { CurrencyChip } from './CurrencyChip'

/** All currencies, found by their code. */
export function CurrencySearch({
  value,
  onChange,
}: {
  value: string
  onChange: (code: string) => void
}) {
  const { t } = useTranslation()
  const [query, setQuery] = useState('')
  const wanted = query.trim().toUpperCase()
  return (
    <Box gap="$md">
      <Field
        testID="tx-cur-search"
        autoFocus
        autoCapitalize="characters"
        autoCorrect={false}
        placeholder={t('form.cross.search')}
        aria-label={t('form.cross.search')}
        value={query}
        onChangeText={setQuery}
      />
      <ChoiceGroup flexDirection="row" flexWrap="wrap" gap="$sm">
        {currenciesForNew(value)
          .filter((code) => code.includes(wanted))
          .map((code) => (
            <CurrencyChip
              key={code}
              testID={`tx-cur-all-${code}`}
              code={code}
              selected={code === value}
              onPress={() => onChange(code)}
            />
          ))}
      </ChoiceGroup>
    </Box>
  )
}
