import type { TradeLead } from '@/api/trade'
import type { Requirement } from '@/components/trade/Requirements.vue'
import { t } from '@/locale/translator'
import { getCertLabel, getCustomizationEnums, getPatentLabel } from '@/utils/text/tradeValues'

/** Removes the contact details if they are hidden for this user, even if the server has sent them. */
export const withoutHidden = (lead: TradeLead): TradeLead =>
  lead.contactStatus === 'HIDDEN_GO_CERTIFY' ? { ...lead, contactName: undefined, phone: undefined, email: undefined, wechat: undefined } : lead

export const roleOf = ({ orgType, contactTitle, contactName }: TradeLead) =>
  orgType === 'PERSONAL' ? t('buyerList.individualBuyer') : [contactTitle, contactName].filter(Boolean).join(' | ')

export function requirementsOf({ description, certification, patent, customization, originPlace }: TradeLead): Requirement[] {
  return [
    { title: t('purchaseDetail.demandDescription'), text: description || t('purchaseDetail.noDescription') },
    { title: t('purchaseDetail.certificationRequirement'), text: certification.length ? '' : '-', tags: certification.map(getCertLabel) },
    { title: t('purchaseDetail.patentRequirement'), tags: patent.map(name => getPatentLabel(name, 'purchaseDetail')) },
    { title: t('purchaseDetail.oemRequirement'), text: customization && (getCustomizationEnums().map[customization] ?? customization) },
    { title: t('purchaseDetail.originPlace'), text: originPlace },
  ].filter(({ text, tags }) => text || tags?.length)
}
