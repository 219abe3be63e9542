using Varnolo.Core.Utilities;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Spends;

public enum InGameSpendFailedReason { None = 0, InsufficientFund = 1, OnAdSkipped = 2, OnAdFailed = 3 }

/// <summary>The price of an in-game action, such as continuing after a lost round.</summary>
public sealed record InGameSpend
{
    public static readonly InGameSpend Free = new() { Method = InGameSpendMethod.Free };

    public InGameSpendMethod Method { get; init; }
    public CurrencyAmount CurrencyAmount { get; init; }

    /// <summary>The number of adverts to watch.</summary>
    public int AdAmount { get; init; }

    /// <summary>
    /// The key under which the spend's watched adverts and its cooldown are stored. It's random by default, so that a new spend has no watched adverts yet.
    /// </summary>
    public string AdTracker { get; init; } = CoreU.RandomString(10);

    /// <summary>Extra prizes for each advert, in order.</summary>
    public IReadOnlyList<Prize> PerAdPrizes { get; init; } = [];

    /// <summary>The seconds until the next advert can be watched.</summary>
    public int AdCooldownTime { get; init; }

    public static InGameSpend Of(CurrencyAmount price) => new() { Method = InGameSpendMethod.Currency, CurrencyAmount = price };

    public static InGameSpend Ads(int amount) => new() { Method = InGameSpendMethod.Ad, AdAmount = amount };
}

/// <param name="Failure">The reason as text for reports. For payments it's more specific than <paramref name="FailReason"/>.</param>
public readonly record struct InGameSpendResult(
    InGameSpendMethod Method, bool Success, InGameSpendFailedReason FailReason = InGameSpendFailedReason.None, string Failure = "");
