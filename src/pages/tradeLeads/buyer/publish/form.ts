import type { TradeLeadRequest } from '@/api/trade'
import { t } from '@/locale/translator'
import type { FormErrors } from '@/utils/form/validation'
import { getServerTime } from '@/utils/server/clock'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { formatDayFromNow, formatDay } from '@/utils/text/time'

const MAX_DAYS_UNTIL_DEADLINE = 90

/** Returns the earliest and latest deadline that users may select, as "2027-01-31". */
export const getDeadlineRange = () => ({ from: formatDayFromNow(1), to: formatDayFromNow(MAX_DAYS_UNTIL_DEADLINE) })

/**
 * Returns the same day of the next month. If the next month is too short for this day, the rest is counted into the
 * month after: 31 January gives 3 March.
 */
function getDefaultDeadline() {
  const now = new Date(getServerTime())
  return formatDay(new Date(now.getFullYear(), now.getMonth() + 1, now.getDate()))
}

export const getInitialValues = () => ({
  productName: '',
  description: '',
  quantity: '',
  /** Key of a unit, such as "kg". */
  unit: '',
  deadline: getDefaultDeadline(),
  certInput: '',
  customization: '',
  patentTypes: [] as string[],
})
export type PurchaseRequestForm = ReturnType<typeof getInitialValues>

/** Returns the deadline, or the default one if it is empty or earlier than tomorrow. */
export const replacePastDeadline = (deadline: string) =>
  deadline >= getDeadlineRange().from ? deadline : getDefaultDeadline()

function validateDeadline(deadline: string) {
  const { from, to } = getDeadlineRange()
  if (!deadline) return t('buyerDemanded.selectDeadline')
  if (deadline < from) return t('buyerDemanded.deadlineTooEarly')
  return deadline > to && t('buyerDemanded.deadlineTooLate')
}

export const validateForm = (
  { productName, description, quantity, unit, deadline }: PurchaseRequestForm,
  hasAgreed: boolean,
  photosError: string | false,
) =>
  ({
    productName: !productName.trim() && t('buyerDemanded.enterProductName'),
    description: !description.trim() && t('buyerDemanded.enterDescription'),
    photos: photosError,
    quantity:
      (quantity.trim() && validateAmount(quantity)) ||
      (!(Number(parseAmount(quantity)) > 0) && t('buyerDemanded.enterValidQuantity')),
    unit: !unit && t('buyerDemanded.selectUnit'),
    deadline: validateDeadline(deadline),
    agreement: !hasAgreed && t('buyerDemanded.agreementRequired'),
  }) satisfies FormErrors

/** Returns the request body. */
export const mapToTradeLeadRequest = (
  { quantity, deadline, certInput, ...form }: PurchaseRequestForm,
  images: string[],
  region = '',
): TradeLeadRequest => ({
  ...form,
  quantity: Number(parseAmount(quantity)),
  expiryDate: deadline,
  images,
  certTypes: certInput ? certInput.split(',').map(name => name.trim()) : [],
  region,
  aggred: true,
})
