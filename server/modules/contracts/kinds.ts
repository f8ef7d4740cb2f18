/**
 * Numbers the contract kinds; the samples also compare them by size, so order matters.
 */
export const ContractKind = {
  assessment: 10,
  maintenance: 30,
  intercom: 40,
  installation: 50,
  supply: 199,
  otherPurchase: 200,
  otherSale: 201,
} as const
