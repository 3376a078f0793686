/*
 * Lets a user apply for certification and lets the sandbox's console decide on it. A request
 * handler checks the required fields, stores the application under the user's id as PENDING and
 * remembers that user in latestApplicant. The console commands then act on that one application,
 * so they are refused until somebody has applied.
 */
import type { Certification } from '../../src/api/merchant'
import { refuse, type Call } from '../protocol'
import { refuseLocalPictures } from '../published'
import type { Feature } from '../world'

/** Certification of companies and people. Applications are decided on the sandbox's console. */
const certification: Feature = world => {
  /** The user who applied last: console commands decide on this application. */
  let latestApplicant: number | undefined

  // Overwrites the status of the stored application. The reason is overwritten too, so approving
  // after a rejection clears the old reason.
  function decide(status: string, rejectReason?: string) {
    const application = latestApplicant === undefined ? undefined : world.certifications.get(latestApplicant)
    if (!application) return refuse('Nobody has asked to be certified yet')
    world.certifications.set(latestApplicant!, { ...application, status, rejectReason })
    return `${application.companyName ?? application.name}: ${status}`
  }
  world.addCommand('approve', 'certifies who asked last', () => decide('APPROVED'))
  world.addCommand('review', 'looks at what they sent', () => decide('REVIEWING'))
  // The words typed after the command are joined again: "reject too dark" gives the reason "too
  // dark". Without words the default text is used.
  world.addCommand('reject', 'REASON sends them back', (...reason) =>
    decide(
      'REJECTED',
      reason.join(' ') || 'The photo of the document is blurred. Please send one that shows the whole page.',
    ),
  )

  const createHandler =
    (requiredFields: string[], toCertification: (call: Call) => Omit<Certification, 'status'>) => (call: Call) => {
      const { uid, body } = call
      // An empty value counts as missing, and just the first missing field is named.
      const missing = requiredFields.find(field => !body[field])
      if (missing) refuse(`Please fill in: ${missing}`)
      refuseLocalPictures(body)
      // A newer application takes over the console commands; the earlier user's application keeps
      // its status.
      latestApplicant = uid!
      const application = { ...toCertification(call), status: 'PENDING', submitTime: new Date().toISOString() }
      world.certifications.set(latestApplicant, application)
      world.log(
        `${application.companyName ?? application.name} asks to be certified. Type approve, review, or reject and the reason.`,
      )
    }

  // Buyers and suppliers share this handler, so body.role is what tells their applications apart.
  const company = createHandler(['companyName', 'brn'], ({ body }) => ({
    roleName: body.role,
    companyName: body.companyName,
    brn: body.brn,
    logoUrl: body.companyLogo,
  }))

  return {
    'POST merchant/buyer/certification': company,
    'POST merchant/supplier/certification': company,
    'POST merchant/personal/certification': createHandler(
      ['realName', 'idCard', 'phone', 'idCardFront', 'idCardBack'],
      ({ uid, body }) => ({
        roleName: 'INDIVIDUAL',
        name: body.realName,
        avatarUrl: world.person(uid)?.record.avatar,
      }),
    ),
  }
}

export default certification
