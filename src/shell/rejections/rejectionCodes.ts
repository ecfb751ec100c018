// The words in which refusals come. The app reads only the codes that `rejectionReasons` names; the
// rest is for whoever looks into a journal entry.

/** Every refusal code that may stand in the journal; "22xxx" is the whole class of data exceptions. */
export const KNOWN_CODES = [
  '23502',
  '23503',
  '23505',
  '23514',
  '22P02',
  'validation',
  'not_writable',
  'not_translatable',
  'unknown_skip',
  'scope_immutable',
  'role',
  'contribution_pair',
  '22xxx',
  'personal_erased',
  'move_pair',
  'fx_rate_restamp',
  'tombstone_expired',
  'recurring_currency',
  'contribution_agreement',
  'amount_main_identity',
] as const

type KnownCode = (typeof KNOWN_CODES)[number]

/** Codes that this app writes itself: a write without a form to send, and one passed over unexplained. */
export const CLIENT_CODES = ['not_translatable', 'unknown_skip'] as const satisfies KnownCode[]

/** The service's constraints behind the code "23514", by table. */
export const KNOWN_CHECK_SOURCES = {
  user_settings: [
    'user_settings_main_currency_check',
    'user_settings_time_format_check',
    'user_settings_date_format_check',
    'user_settings_week_start_check',
  ],
  account_groups: ['account_groups_scope_check', 'account_groups_scope_immutable'],
  accounts: [
    'accounts_type_check',
    'accounts_currency_check',
    'accounts_currency_lock',
    'accounts_initial_main_currency_check',
    'accounts_initial_triple_check',
    'accounts_delete_requires_empty',
    'accounts_scope_check',
    'accounts_scope_immutable',
  ],
  categories: [
    'categories_type_check',
    'categories_no_self_parent_check',
    'categories_description_length_check',
    'categories_scope_check',
    'categories_scope_immutable',
  ],
  transactions: [
    'transactions_type_check',
    'transactions_currency_check',
    'transactions_main_currency_check',
    'transactions_amount_check',
    'transactions_type_consistency_check',
    'transactions_transfer_amount_check',
    'transactions_scope_check',
    'transactions_scope_immutable',
    'transactions_contribution_pair',
    'transactions_original_currency_check',
    'transactions_original_consistency_check',
    'transactions_currency_matches_account',
    'transactions_account_alive',
    'transactions_agreement_origin_check',
  ],
  budget_periods: [
    'budget_periods_period_type_check',
    'budget_periods_dates_check',
    'budget_periods_currency_check',
    'budget_periods_scope_check',
    'budget_periods_scope_immutable',
  ],
  budget_allocations: [
    'budget_allocations_kind_check',
    'budget_allocations_planned_check',
    'budget_allocations_scope_check',
    'budget_allocations_scope_immutable',
  ],
  recurring_transactions: [
    'recurring_transactions_type_check',
    'recurring_transactions_currency_check',
    'recurring_transactions_amount_check',
    'recurring_transactions_scope_check',
    'recurring_transactions_scope_immutable',
    'recurring_transactions_account_alive',
    'recurring_transactions_contribution_check',
    'recurring_transactions_agreement_check',
  ],
  quick_queries: ['quick_queries_amount_check', 'quick_queries_currency_check'],
  fx_rate_overrides: [
    'fx_rate_overrides_base_currency_check',
    'fx_rate_overrides_quote_currency_check',
    'fx_rate_overrides_pair_order_check',
    'fx_rate_overrides_rate_check',
  ],
  spaces: ['spaces_currency_check'],
  space_members: [
    'space_members_role_check',
    'space_members_display_name_check',
    'space_members_contribution_amount_check',
    'space_members_contribution_pair_check',
    'space_members_contribution_answered_check',
    'space_members_contribution_currency_check',
    'space_members_contribution_seq_check',
  ],
} as const
