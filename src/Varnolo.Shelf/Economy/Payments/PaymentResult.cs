namespace Varnolo.Economy.Payments;

/// <summary>The result of a payment, without the purchased items. Those are in <see cref="PurchaseResult"/>.</summary>
/// <param name="ResultType">One of the values in <see cref="PaymentResultType"/>.</param>
internal sealed record PaymentResult(bool IsSuccessful, string ResultType);
