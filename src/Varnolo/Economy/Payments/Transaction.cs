using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Payments;

/// <summary>The numbers and the names are saved.</summary>
public enum TransactionState
{
    /// <summary>Paid; the things are still to be granted.</summary>
    RewardPending = 0,

    /// <summary>Not paid. <see cref="Transaction.FailureReason"/> says why.</summary>
    Failed = 1,

    /// <summary>Paid and granted.</summary>
    Complete = 2,

    /// <summary>Waiting for the payment's outcome.</summary>
    PaymentPending = 3,
}

/// <summary>One purchase, from its beginning until long after its end: the log of purchases keeps it.</summary>
/// <param name="uid">Unique among all purchases.</param>
public sealed class Transaction(string uid, IPaymentData paymentData, RewardData rewardData)
{
    public string Uid { get; } = uid;
    public IPaymentData PaymentData { get; } = paymentData;
    public RewardData RewardData { get; } = rewardData;

    /// <summary>UTC.</summary>
    public DateTime CreatedAt { get; init; } = GameClock.UtcNow;
    public TransactionState TransactionState { get; internal set; } = TransactionState.PaymentPending;

    /// <summary>One of <see cref="PaymentResultType"/>, or why the things could not be granted; empty when all is well.</summary>
    public string FailureReason { get; internal set; } = "";

    /// <summary>The log has not saved the latest change.</summary>
    public bool IsDirty { get; internal set; } = true;

    public bool IsPending => TransactionState is TransactionState.RewardPending or TransactionState.PaymentPending;

    public bool IsPaidInStore => PaymentData.Type == StagixIAPPaymentData.TypeName;

    internal void Move(TransactionState state, string failureReason = "")
    {
        TransactionState = state;
        FailureReason = failureReason;
        IsDirty = true;
    }

    public static TransactionState ParseStringAsTransactionState(string? text)
    {
        if (Enum.GetNames<TransactionState>().Contains(text)) return Enum.Parse<TransactionState>(text!);
        Log.Warning($"[TransactionState] Unable to parse TransactionState type with the string : {text}, setting to complete");
        return TransactionState.Complete;
    }
}
