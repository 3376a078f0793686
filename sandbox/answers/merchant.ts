import { companies, merchantRecord } from '../companies'
import { refuse } from '../protocol'
import type { Feature } from '../world'

const merchant: Feature = world => {
  /** By the user's id: what the company form keeps. */
  const own = new Map<number | undefined, Record<string, string>>([
    [
      1,
      {
        companyName: 'Rahman Halal Foods Sdn. Bhd.',
        companyAddress: '18 Jalan Masjid India, 50100 Kuala Lumpur',
        companyWebsite: 'www.rahmanfoods.example',
        contactPosition: 'Purchasing Manager',
        contactPhone: '+60 12-345 6789',
        contactEmail: 'amina@rahmanfoods.example',
      },
    ],
  ])
  const change = ({ uid, body }: { uid?: number; body: Record<string, string> }) => void own.set(uid, { ...own.get(uid), ...body })

  return {
    'GET merchant/profile': ({ uid }) => {
      const company = own.get(uid)
      return (
        company && {
          merchant: { name: company.companyName, address: company.companyAddress, website: company.companyWebsite, businessType: 'BUYER' },
          contact: { contactTitle: company.contactPosition, phone: company.contactPhone, email: company.contactEmail },
        }
      )
    },
    'GET merchant/user/current': () => ({ region: 'MY' }),
    'GET merchant/certification/status': ({ uid }) => world.certifications.get(uid!),
    'GET merchant/:id': ({ params, language }) => {
      const company = companies.find(({ id }) => id === Number(params.id)) ?? refuse('This company is not listed any more')
      return merchantRecord(company, language)
    },
    'POST merchant/modify': change,
    'POST merchant/user/modify': change,
  }
}

export default merchant
