using Varnolo.Core.Utilities;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Spends;

public enum InGameSpendFailedReason { None = 0, InsufficientFund = 1, OnAdSkipped = 2, OnAdFailed = 3 }

/// <summary>The price of something that the player does in the game, such as playing on after a lost round.</summary>
public sealed record InGameSpend
{
    public static readonly InGameSpend Free = new() { Method = InGameSpendMethod.Free };

    public InGameSpendMethod Method { get; init; }
    public CurrencyAmount CurrencyAmount { get; init; }

    /// <summary>How many adverts it takes.</summary>
    public int AdAmount { get; init; }

    /// <summary>Names the spend where its adverts and its cool-down are counted.</summary>
    public string AdTracker { get; init; } = CoreU.RandomString(10);

    /// <summary>What the single adverts give besides, in turn.</summary>
    public IReadOnlyList<Prize> PerAdPrizes { get; init; } = [];

    /// <summary>The seconds until the next advert may be watched.</summary>
    public int AdCooldownTime { get; init; }

    public static InGameSpend Of(CurrencyAmount price) => new() { CurrencyAmount = price };

    public static InGameSpend Ads(int amount) => new() { Method = InGameSpendMethod.Ad, AdAmount = amount };
}

/// <param name="Failure">The same reason in the words of reports, where a payment has more to say.</param>
public readonly record struct InGameSpendResult(
    InGameSpendMethod Method, bool Success, InGameSpendFailedReason FailReason = InGameSpendFailedReason.None, string Failure = "");
