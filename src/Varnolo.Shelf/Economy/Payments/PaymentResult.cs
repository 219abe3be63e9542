namespace Varnolo.Economy.Payments;

/// <summary>How a payment has ended, without the things that it was for: those are in <see cref="PurchaseResult"/>.</summary>
/// <param name="ResultType">One of <see cref="PaymentResultType"/>.</param>
internal sealed record PaymentResult(bool IsSuccessful, string ResultType);
