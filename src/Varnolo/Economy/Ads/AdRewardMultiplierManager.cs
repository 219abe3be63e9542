using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.Ads;

/// <summary>
/// Multiplies the currency won in a game for players who watch an advert. No screen uses it: <see cref="Minigames.LevelGems"/> does this for levels.
/// </summary>
internal sealed partial class AdRewardMultiplierManager() : BaseService(autoInitialize: false)
{
    private const string Source = "Ad Multiplier", MiniGameSource = "RV Mini Game";

    [Injected] private partial IGeneralConfigProvider GeneralConfig { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PrizeService PrizeService { get; }
    [Injected] private partial AdManager Ads { get; }

    public bool IsAdRewardAvailable => Ads.IsAdAvailable;

    /// <summary>Returns the multiplier, or 0 if the player lost, didn't improve their rank, or wasn't playing against a character.</summary>
    public int GetAdMultiplier(GameResults results)
    {
        if (results.IsLoser(CharacterManager.Player)) return 0;
        if (results.Winner.Rank <= results.StartRank) return 0;
        if (results.GetOpponentProfile<CharacterProfile>() == null) return 0;
        return GeneralConfig.Data.GemsMultiplierOnWinRV;
    }

    /// <summary>Shows an advert. If the player completes it, grants the extra prizes, and returns them.</summary>
    public async Task<List<Prize>> MultiplyReward(GameResults results, string placement)
    {
        var multiplier = GetAdMultiplier(results);
        if (multiplier <= 1) return [];
        var outcome = await Ads.Show(placement, multiplier);
        return outcome == AdOutcome.Completed ? ClaimMultipliedReward(results, multiplier) : [];
    }

    /// <summary>
    /// Grants the multiplied currency prizes of a mini-game in full, because the mini-game itself grants none. Each prize can be claimed only once for each
    /// multiplier.
    /// </summary>
    public List<Prize> ClaimMiniGameMultipliedReward(int multiplier, IEnumerable<Prize> prizes) => Claim(prizes, multiplier, prize =>
    {
        prize.Unique = true;
        prize.UniqueId = $"{prize.UniqueId}_multiplier_{multiplier}";
        prize.SetSource($"{MiniGameSource} {multiplier}", MiniGameSource);
    });

    protected override Task OnInitialize() => Task.WhenAll(GeneralConfig.Initialize(force: false), CharacterManager.Initialize());

    /// <summary>Multiplies the prizes by one less than the multiplier, because the game has already granted them once.</summary>
    private List<Prize> ClaimMultipliedReward(GameResults results, int multiplier) =>
        Claim(results.Prizes, multiplier - 1, static prize => prize.SetSource(Source, "Saga End Game"));

    private List<Prize> Claim(IEnumerable<Prize> prizes, int factor, Action<Prize> configure)
    {
        List<Prize> bonuses = [];
        foreach (var prize in prizes.Where(static prize => prize is { PrizeType: Prize.Type.Currency, CurrencyAmount.Currency: not null }))
        {
            var copy = prize.Clone();
            copy.CurrencyAmount = prize.CurrencyAmount.Currency!.OfAmount(prize.CurrencyAmount.Units * factor);
            configure(copy);
            bonuses.Add(copy);
        }
        PrizeService.ClaimRVMultipliedPrize(bonuses);
        return bonuses;
    }
}
