/** Texts of the home tab, the budget tab and the quick checks. */
export const budget = {
  dashboard: {
    perDayUntil: 'В день до {{date}}',
    leftInTotal: 'Осталось всего',
    overLimitBy: 'Сверх лимита',
    noFreeLeft: 'Свободных денег нет:',
    setAsideForMandatory: 'отложено на обязательные платежи',
    spaceEyebrow: '«{{space}}» · {{text}}',
    spaceQuoted: '«{{space}}»',
    reserveNote: 'Обязательные платежи уже учтены',
    heroEmptyEyebrow: 'Можно тратить в день',
    heroEmptyAccountAndLimit: 'Появится, когда будут счёт и лимит',
    heroEmptyAccount: 'Появится, когда будет счёт',
    heroEmptyLimit: 'Появится, когда будет лимит',
    heroEmptyBody:
      'Kavro делит остаток месячного лимита на оставшиеся дни и каждый день подсказывает, сколько можно потратить.',
    accountsCount_one: '{{count}} счёт',
    accountsCount_few: '{{count}} счёта',
    accountsCount_many: '{{count}} счетов',
    accountsCount_other: '{{count}} счёта',
    accountsCountWithArchived_one: '{{count}} счёт, в архиве {{archived}}',
    accountsCountWithArchived_few: '{{count}} счёта, в архиве {{archived}}',
    accountsCountWithArchived_many: '{{count}} счетов, в архиве {{archived}}',
    accountsCountWithArchived_other: '{{count}} счёта, в архиве {{archived}}',
    setupCurrency: 'Основная валюта: {{currency}}',
    setupAccount: 'Добавьте счёт',
    setupLimit: 'Задайте лимит на месяц',
    setupFirstExpense: 'Запишите первый расход',
    setupAction: 'Начать',
    totalBalance: 'Всего на счетах',
    accounts: 'Счета',
    recent: 'Последние операции',
    noAccounts: 'Счетов пока нет',
    noTransactions: 'Операций пока нет',
    totalExcludesEpoch_one:
      'В итог не вошла {{count}} операция в прежней основной валюте: её сумма посчитана в другой единице.',
    totalExcludesEpoch_few:
      'В итог не вошли {{count}} операции в прежней основной валюте: их суммы посчитаны в другой единице.',
    totalExcludesEpoch_many:
      'В итог не вошло {{count}} операций в прежней основной валюте: их суммы посчитаны в другой единице.',
    totalExcludesEpoch_other:
      'В итог не вошло {{count}} операций в прежней основной валюте: их суммы посчитаны в другой единице.',
    totalExcludesInitialBalances_one:
      'В итог не вошёл начальный остаток {{count}} счёта в другой валюте: у него нет курса к основной валюте.',
    totalExcludesInitialBalances_few:
      'В итог не вошли начальные остатки {{count}} счетов в другой валюте: у них нет курса к основной валюте.',
    totalExcludesInitialBalances_many:
      'В итог не вошли начальные остатки {{count}} счетов в другой валюте: у них нет курса к основной валюте.',
    totalExcludesInitialBalances_other:
      'В итог не вошли начальные остатки {{count}} счетов в другой валюте: у них нет курса к основной валюте.',
  },
  budget: {
    limitOf: 'Лимит {{month}}',
    spent: 'Потрачено',
    leftInTotal: 'Осталось всего',
    perDay: 'В день',
    edit: 'Изменить',
    noLimit: 'Лимит не задан',
    discretionaryPool: 'На свободные траты',
    overLimit: 'Суммы по категориям больше общего лимита',
    loading: 'Готовим бюджет на месяц…',
    emptyKind: 'Нет категорий',
    unbudgeted: 'Вне бюджета',
    planned: 'План ({{currency}})',
    amount: 'Сумма ({{currency}})',
    carryOver: 'Переносить остаток',
    remove: 'Убрать из бюджета',
    amountInvalid: 'Проверьте сумму',
    saveFailed: 'Не удалось сохранить',
    canISpend: 'Можно потратить?',
    check: 'Проверить',
    pickCategory: 'Выберите категорию',
    overspent: 'перерасход',
    noGrounds:
      'Нет ни лимита на период, ни конверта для этой категории, сравнить не с чем. Задайте лимит на вкладке «Бюджет».',
    periodCurrencyMismatch:
      'Бюджет этого месяца в {{period}}, а основная валюта сейчас {{main}}. Суммы в разных валютах сравнить нельзя, ответ был бы наугад.',
    otherMain_one:
      'Не учтён {{count}} расход: бюджет этого месяца в {{currency}}, а он записан при другой основной валюте.',
    otherMain_few:
      'Не учтены {{count}} расхода: бюджет этого месяца в {{currency}}, а они записаны при другой основной валюте.',
    otherMain_many:
      'Не учтено {{count}} расходов: бюджет этого месяца в {{currency}}, а они записаны при другой основной валюте.',
    otherMain_other:
      'Не учтено {{count}} расхода: бюджет этого месяца в {{currency}}, а они записаны при другой основной валюте.',
    questionRate: 'Курс {{from}} → {{to}}',
    rateInvalid: 'Введите курс больше нуля',
    kind: {
      fixed: 'Обязательные',
      flexible: 'Гибкие',
      discretionary: 'Свободные',
    },
    verdict: {
      YES: 'Да',
      YES_BUT: 'Да, но',
      NO: 'Нет',
    },
    col: {
      planned: 'план',
      spent: 'потрачено',
    },
    reserve: {
      title: 'Отложено',
      hint: 'Эти суммы уже вычтены из «Осталось всего»: расходы и взносы по повторам до конца месяца и остаток обязательных конвертов.',
      fixedBeyond: 'Остаток обязательных конвертов',
      times: '× {{count}}',
      pending: 'ждёт подтверждения',
      withoutRate: 'Не отложено, нет курса: {{count}}',
    },
  },
  quick: {
    title: 'Проверки',
    viewAll: 'Все',
    empty: 'Проверок пока нет',
    createTitle: 'Новая проверка',
    editTitle: 'Проверка',
    label: 'Название',
    labelPlaceholder: 'Например, кофе на работе',
    amount: 'Сумма ({{currency}})',
    category: 'Категория',
    categoryAny: 'Без категории',
    delete: 'Удалить',
    saveFailed: 'Не удалось сохранить',
    currencyMismatch:
      'Проверка в {{preset}}, а основная валюта сейчас {{main}}. Пересчитать сумму нельзя, создайте проверку заново.',
    categoryMissing: 'Категорию удалили, создайте проверку заново.',
    noRate:
      'Нет курса {{from}} → {{to}} на сегодня: бюджет этого месяца в {{to}}, поэтому ответа пока нет.',
    intro:
      'Частые вопросы «можно потратить?» всегда под рукой. Ответ считается по текущему бюджету.',
    personalOnly: 'Проверки учитывают только личный бюджет.',
  },
}
