import type { TradeLeadRequest } from '@/api/trade'
import { t } from '@/locale/translator'
import type { FormErrors } from '@/utils/form/validation'
import { getServerTime } from '@/utils/server/clock'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { formatDayFromNow, formatDay } from '@/utils/text/time'

/** Maximum number of days until the deadline. */
const MAX_DAYS = 90

/** Returns the first and last possible deadline. */
export const deadlines = () => ({ from: formatDayFromNow(1), to: formatDayFromNow(MAX_DAYS) })

/** Returns the same day of the next month. Days that month does not have continue into the following one. */
function getDefaultDeadline() {
  const now = new Date(getServerTime())
  return formatDay(new Date(now.getFullYear(), now.getMonth() + 1, now.getDate()))
}

export const freshRequest = () => ({
  productName: '',
  description: '',
  quantity: '',
  /** A key of the trade units. */
  unit: '',
  deadline: getDefaultDeadline(),
  certInput: '',
  customization: '',
  patentTypes: [] as string[],
})
export type RequestForm = ReturnType<typeof freshRequest>

/** Replaces a deadline that has passed with the default one. */
export const stillInTime = (deadline: string) => (deadline >= deadlines().from ? deadline : getDefaultDeadline())

function validateDeadline(deadline: string) {
  const { from, to } = deadlines()
  if (!deadline) return t('buyerDemanded.selectDeadline')
  if (deadline < from) return t('buyerDemanded.deadlineTooEarly')
  return deadline > to && t('buyerDemanded.deadlineTooLate')
}

export const faultsOf = ({ productName, description, quantity, unit, deadline }: RequestForm, agreed: boolean, photos: string | false) =>
  ({
    productName: !productName.trim() && t('buyerDemanded.enterProductName'),
    description: !description.trim() && t('buyerDemanded.enterDescription'),
    photos,
    quantity: (quantity.trim() && validateAmount(quantity)) || (!(Number(parseAmount(quantity)) > 0) && t('buyerDemanded.enterValidQuantity')),
    unit: !unit && t('buyerDemanded.selectUnit'),
    deadline: validateDeadline(deadline),
    agreement: !agreed && t('buyerDemanded.agreementRequired'),
  }) satisfies FormErrors

export const mapToTradeLeadRequest = ({ quantity, deadline, certInput, ...form }: RequestForm, images: string[], region = ''): TradeLeadRequest => ({
  ...form,
  quantity: Number(parseAmount(quantity)),
  expiryDate: deadline,
  images,
  certTypes: certInput ? certInput.split(',').map(part => part.trim()) : [],
  region,
  aggred: true,
})
