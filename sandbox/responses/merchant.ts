import { companies, toMerchant } from '../companies'
import { refuse } from '../protocol'
import { getOwnCompanies } from '../published'
import type { Feature } from '../world'

const merchant: Feature = world => {
  const own = world.ownCompanies
  const updateOwnCompany = ({ uid, body }: { uid?: number; body: Record<string, string> }) =>
    void own.set(uid, { ...own.get(uid), ...body })

  return {
    'GET merchant/profile': ({ uid }) => {
      const company = own.get(uid)
      return (
        company && {
          merchant: {
            name: company.companyName,
            address: company.companyAddress,
            website: company.companyWebsite,
            businessType: 'BUYER',
          },
          contact: { contactTitle: company.contactPosition, phone: company.contactPhone, email: company.contactEmail },
        }
      )
    },
    'GET merchant/user/current': () => ({ region: 'MY' }),
    'GET merchant/certification/status': ({ uid }) => world.certifications.get(uid!),
    'GET merchant/:id': ({ params, language }) => {
      const company =
        [...companies, ...getOwnCompanies(world)].find(({ id }) => id === Number(params.id)) ??
        refuse('This company is not listed any more')
      return toMerchant(company, language)
    },
    'POST merchant/modify': updateOwnCompany,
    'POST merchant/user/modify': updateOwnCompany,
  }
}

export default merchant
