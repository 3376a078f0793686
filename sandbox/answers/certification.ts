/*
 * Takes applications for certification and holds the latest one per person in
 * world.certifications, as PENDING until a word on the console changes its status. Each route is
 * built by take, which checks the fields, stores the record and remembers the applicant. The words
 * lead to decide, which acts on that applicant alone, so an application by somebody else moves the
 * earlier one out of reach.
 */
import type { Certification } from '../../src/api/merchant'
import { refuse, type Call } from '../protocol'
import { refuseLocalPictures } from '../published'
import type { Feature } from '../world'

/** Certification of companies and people. Applications are decided on the sandbox's console. */
const certification: Feature = world => {
  /** The latest applicant. */
  let applicant: number | undefined

  // Replaces status and reason together, so approving clears the reason of an earlier rejection.
  function decide(status: string, rejectReason?: string) {
    const asked = applicant === undefined ? undefined : world.certifications.get(applicant)
    if (!asked) return refuse('Nobody has asked to be certified yet')
    world.certifications.set(applicant!, { ...asked, status, rejectReason })
    return `${asked.companyName ?? asked.name}: ${status}`
  }
  world.onWord('approve', 'certifies who asked last', () => decide('APPROVED'))
  world.onWord('review', 'looks at what they sent', () => decide('REVIEWING'))
  world.onWord('reject', 'REASON sends them back', (...reason) =>
    decide('REJECTED', reason.join(' ') || 'The photo of the document is blurred. Please send one that shows the whole page.'),
  )

  // The checks run before anything is stored, so a refused form leaves the previous application
  // and applicant as they were.
  const take = (needed: string[], record: (call: Call) => Omit<Certification, 'status'>) => (call: Call) => {
    const { uid, body } = call
    const missing = needed.find(field => !body[field])
    if (missing) refuse(`Please fill in: ${missing}`)
    refuseLocalPictures(body)
    applicant = uid!
    const asked = { ...record(call), status: 'PENDING', submitTime: new Date().toISOString() }
    world.certifications.set(applicant, asked)
    world.say(`${asked.companyName ?? asked.name} asks to be certified. Type approve, review, or reject and the reason.`)
  }

  // Serves buyers and suppliers alike; the role comes from the body, not from the route.
  const company = take(['companyName', 'brn'], ({ body }) => ({
    roleName: body.role,
    companyName: body.companyName,
    brn: body.brn,
    logoUrl: body.companyLogo,
  }))

  return {
    'POST merchant/buyer/certification': company,
    'POST merchant/supplier/certification': company,
    'POST merchant/personal/certification': take(['realName', 'idCard', 'phone', 'idCardFront', 'idCardBack'], ({ uid, body }) => ({
      roleName: 'INDIVIDUAL',
      name: body.realName,
      avatarUrl: world.person(uid)?.record.avatar,
    })),
  }
}

export default certification
