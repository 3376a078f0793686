import type { TradeLead } from '@/api/trade'
import type { Requirement } from '@/components/trade/Requirements.vue'
import { t } from '@/locale/translator'
import { getCertLabel, getCustomizationEnums, getPatentLabel } from '@/utils/text/tradeValues'

/**
 * Removes the contact details if the user needs a certification to see them: the server may have sent them
 * nevertheless.
 */
export const removeHiddenContactDetails = (lead: TradeLead): TradeLead =>
  lead.contactStatus === 'HIDDEN_GO_CERTIFY'
    ? { ...lead, contactName: undefined, phone: undefined, email: undefined, wechat: undefined }
    : lead

/** Returns "Individual buyer", or the title and name of the company's contact person. */
export const getBuyerRole = ({ orgType, contactTitle, contactName }: TradeLead) =>
  orgType === 'PERSONAL' ? t('buyerList.individualBuyer') : [contactTitle, contactName].filter(Boolean).join(' | ')

/** Returns the requirements of a purchase request as rows for `Requirements`. */
export function getRequirements({
  description,
  certification,
  patent,
  customization,
  originPlace,
}: TradeLead): Requirement[] {
  return [
    { title: t('purchaseDetail.demandDescription'), text: description || t('purchaseDetail.noDescription') },
    {
      title: t('purchaseDetail.certificationRequirement'),
      text: certification.length ? '' : '-',
      tags: certification.map(getCertLabel),
    },
    {
      title: t('purchaseDetail.patentRequirement'),
      tags: patent.map(patentType => getPatentLabel(patentType, 'purchaseDetail')),
    },
    {
      title: t('purchaseDetail.oemRequirement'),
      text: customization && (getCustomizationEnums().map[customization] ?? customization),
    },
    { title: t('purchaseDetail.originPlace'), text: originPlace },
  ].filter(({ text, tags }) => text || tags?.length)
}
