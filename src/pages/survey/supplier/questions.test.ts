import { expect, test } from 'vitest'
import type { Answers } from '@/components/survey/questionnaire'
import { calculateQualificationScore } from './questions'

const CERTIFIED = ['halal', 'iso22000', 'haccp', 'brc']

test.each<[number, Answers | undefined, Answers | undefined]>([
  [
    100,
    { production_capacity: 'industrial' },
    { certifications: CERTIFIED, export_experience: 'global', monthly_capacity: 60_000 },
  ],
  [
    10,
    { production_capacity: 'small' },
    { certifications: ['ifs', 'usda'], export_experience: 'domestic_only', monthly_capacity: 1000 },
  ],
  [10, {}, { monthly_capacity: 50_000 }],
  [5, {}, { monthly_capacity: '10000 kg' }],
  [15, undefined, { monthly_capacity: 50_001 }],
  [0, undefined, { monthly_capacity: 'much' }],
  [0, undefined, undefined],
])(
  'the qualification score is %i for the basic info %j and the transaction capability %j',
  (points, basicInfo, capability) => {
    expect(
      calculateQualificationScore({
        ...(basicInfo && { basic_info: basicInfo }),
        ...(capability && { transaction_capability: capability }),
      }),
    ).toBe(points)
  },
)
