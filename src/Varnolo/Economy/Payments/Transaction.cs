using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Payments;

/// <summary>
/// The state of a purchase. It starts as <see cref="PaymentPending"/>, and normally continues as <see cref="RewardPending"/> and <see cref="Complete"/>. The
/// log saves each state, so that the next launch can continue after a crash. Both the numbers and the names are saved.
/// </summary>
/// <remarks>Don't add a state: earlier versions of the game would read it as <see cref="Complete"/> and grant the items, even if they aren't paid for.</remarks>
public enum TransactionState
{
    /// <summary>Paid, but the items aren't granted yet. After a crash, the next launch grants those that are missing.</summary>
    RewardPending = 0,

    /// <summary>Not paid. See <see cref="Transaction.FailureReason"/>. If the store delivers a late payment, the purchase is granted after all.</summary>
    Failed = 1,

    /// <summary>Paid and granted. After a crash, the store may deliver the order again. It's then only confirmed.</summary>
    Complete = 2,

    /// <summary>Waiting for the outcome of the payment. After a crash, the store knows whether the player has paid.</summary>
    PaymentPending = 3,
}

/// <summary>A purchase. It's created before the payment and kept in the log long after it has ended.</summary>
/// <param name="uid">Unique among all purchases.</param>
public sealed class Transaction(string uid, IPaymentData paymentData, RewardData rewardData)
{
    public string Uid { get; } = uid;
    public IPaymentData PaymentData { get; } = paymentData;
    public RewardData RewardData { get; } = rewardData;

    /// <summary>When the purchase began, in UTC. The log doesn't record when it ended.</summary>
    public DateTime CreatedAt { get; init; } = GameClock.UtcNow;
    public TransactionState TransactionState { get; internal set; } = TransactionState.PaymentPending;

    /// <summary>One of <see cref="PaymentResultType"/>, or why the items couldn't be granted. Empty if there was no error.</summary>
    public string FailureReason { get; internal set; } = "";

    /// <summary>Whether the latest change hasn't been saved in the log yet.</summary>
    public bool IsDirty { get; internal set; } = true;

    public bool IsPending => TransactionState is TransactionState.RewardPending or TransactionState.PaymentPending;

    /// <summary>Whether the player pays in the store rather than from the wallet. Also true before they have paid.</summary>
    public bool IsPaidInStore => PaymentData.Type == StagixIAPPaymentData.TypeName;

    /// <summary>Whether a paid order or a refusal from the store belongs to this purchase.</summary>
    /// <param name="uid">The purchase that the store names. If the store didn't keep it, this is empty, and only the product is compared.</param>
    internal bool Matches(string uid, string productId) =>
        IsPaidInStore && (uid.Length > 0 ? uid == Uid : productId == PaymentData.Id);

    internal void Move(TransactionState state, string failureReason = "")
    {
        TransactionState = state;
        FailureReason = failureReason;
        IsDirty = true;
    }

    /// <summary>
    /// Reads a state from the local save. An unknown text becomes <see cref="TransactionState.Complete"/>, so that players don't lose items they have paid for:
    /// at launch, the game grants the missing items of all completed purchases, but none twice.
    /// </summary>
    public static TransactionState ParseStringAsTransactionState(string? text)
    {
        if (Enum.GetNames<TransactionState>().Contains(text)) return Enum.Parse<TransactionState>(text!);
        Log.Warning($"[TransactionState] Unable to parse TransactionState type with the string : {text}, setting to complete");
        return TransactionState.Complete;
    }
}
