/*
 * Serves company profiles. What people enter about their own company is kept per uid in
 * world.ownCompanies; the profile maps it to other field names, and the page of a company searches
 * the fixed companies and the own ones together.
 */
import { companies, merchantRecord } from '../companies'
import { refuse } from '../protocol'
import { ownCompanies } from '../published'
import type { Feature } from '../world'

const merchant: Feature = world => {
  const own = world.ownCompanies
  // Merges the sent fields into the stored ones, so fields left out of the body keep their values.
  // The void keeps the whole map out of the response.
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
      const company = [...companies, ...ownCompanies(world)].find(({ id }) => id === Number(params.id)) ?? refuse('This company is not listed any more')
      return merchantRecord(company, language)
    },
    'POST merchant/modify': change,
    'POST merchant/user/modify': change,
  }
}

export default merchant
