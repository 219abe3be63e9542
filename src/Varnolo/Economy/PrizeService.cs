using Varnolo.Core.Services;
using Varnolo.Economy.Rewards;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy;

/// <summary>Grants prizes, unique ones only once. Also prepares lists of prizes to be shown.</summary>
public sealed partial class PrizeService() : BaseService(autoInitialize: true)
{
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }

    private PlayerProfile _playerProfile = null!;

    /// <summary>Grants the prize, unless it's unique and the player already has it.</summary>
    public void Claim(Prize prize)
    {
        if (IsUniqueAndClaimed(prize)) return;
        if (prize.PrizeType == Prize.Type.Powerup) _playerProfile.UnlockPowerup(prize.Powerup!);
        if (prize.GetRewardToGive() is { } reward) PendingRewards.Give(prize.Unique ? prize.UniqueId : null, reward);
        // Giving a reward records the claim in the profile, except for currencies, which use the payments. Power-ups aren't given as rewards.
        var mustRecordClaim = prize.Unique && prize.PrizeType is Prize.Type.Currency or Prize.Type.Powerup;
        if (mustRecordClaim) _playerProfile.Claim(prize.UniqueId!);
        prize.TriggerClaimListeners();
    }

    /// <summary>Grants the prizes for winning a game, and reports them as such.</summary>
    public void Claim(IEnumerable<Prize> prizes) => ClaimAndReport(prizes, EconomyTrackingConstants.GamePvEEnd);

    /// <summary>Grants the additional prizes for watching an advert after a game, and reports them as such.</summary>
    public void ClaimRVMultipliedPrize(IEnumerable<Prize> prizes) => ClaimAndReport(prizes, EconomyTrackingConstants.GamePvERvMultiply);

    public bool IsUniqueAndClaimed(Prize prize) => prize.Unique && _playerProfile.IsClaimed(prize.UniqueId!);

    public List<Prize> FilterOutUniqueAndClaimed(IEnumerable<Prize> prizes) => [.. prizes.Where(prize => !IsUniqueAndClaimed(prize))];

    public List<Prize> GetNonUniqueCopies(IEnumerable<Prize> prizes) => [.. prizes.Select(static prize => prize.GetNonUniqueCopy())];

    /// <summary>
    /// Merges all prizes into one list. Prizes with the same currency and <see cref="Prize.AddedBy"/> are added up. Unique prizes are only added to those
    /// with the same id, because the profile records each id that was claimed.
    /// </summary>
    public List<Prize> Mix(params IEnumerable<IEnumerable<Prize>> prizes) => CombineCurrencyPrizes([.. prizes.SelectMany(static list => list)]);

    /// <summary>Like <see cref="Mix"/>, but leaves out unique prizes that the player has already claimed.</summary>
    public List<Prize> MixAndFilter(params IEnumerable<IEnumerable<Prize>> prizes) =>
        CombineCurrencyPrizes(FilterOutUniqueAndClaimed(prizes.SelectMany(static list => list)));

    protected override async Task OnInitialize()
    {
        _playerProfile = await PlayerProfileLoader.Initialize();
        await PendingRewards.Initialize();
    }

    private static List<Prize> CombineCurrencyPrizes(List<Prize> prizes)
    {
        List<Prize> combined = [.. prizes.Where(static prize => !HasCurrencyAmount(prize)).Distinct()];
        foreach (var sameCurrency in prizes.Where(HasCurrencyAmount).GroupBy(static prize => prize.CurrencyAmount.Currency!))
        {
            var alike = sameCurrency.GroupBy(static prize => (prize.AddedBy, prize.Unique ? prize.UniqueId : null));
            combined.AddRange(alike.Select(group => Combine(sameCurrency.Key, [.. group])));
        }
        return combined;
    }

    /// <summary>Whether the prize has an amount of a currency. Prizes made from a wallet item don't.</summary>
    private static bool HasCurrencyAmount(Prize prize) => prize is { PrizeType: Prize.Type.Currency, CurrencyAmount.Currency: not null };

    private static Prize Combine(Currency currency, List<Prize> prizes)
    {
        var sum = currency.OfAmount(0);
        foreach (var prize in prizes)
        {
            var exactSum = sum + prize.CurrencyAmount;
            // Whole currencies lose the fraction of every prize.
            sum = currency.OfAmount(exactSum.Units);
        }
        var combined = prizes[^1].Clone();
        combined.CurrencyAmount = sum;
        return combined;
    }

    private void ClaimAndReport(IEnumerable<Prize> prizes, string source)
    {
        foreach (var prize in prizes)
        {
            Claim(prize);
            if (prize.PrizeType == Prize.Type.Currency) ReportCurrency(source, prize);
        }
    }

    /// <summary>Reports any currency prize as earned gems, even coins. The reported balance is always that of the gems.</summary>
    private void ReportCurrency(string source, Prize prize) => Tracking.Track(() => new GemsEarnEvent(new EconomyTrackingEventData(
        source, prize.WalletItem?.Amount ?? 0, Wallet.GetAmount(WalletConst.GemID), "Saga", _playerProfile.ChallengeLevel - 1)));
}
