using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.LevelPrizes;

internal sealed record RankPrizes(Rank Rank, List<Prize> Prizes);

/// <summary>The prizes for each rank.</summary>
internal sealed record RankPrizeSet(IReadOnlyList<RankPrizes> RankPrizes)
{
    public List<Prize> GetPrizes(Rank rank) => RankPrizes.First(entry => entry.Rank == rank).Prizes;
}

/// <summary>Increases prizes in one currency in proportion to the player's trophies.</summary>
/// <param name="DuelRankDifferenceMultiplier">Not used: the opponent's trophies make no difference.</param>
/// <param name="DuelRankMultiplier">The extra amount for each trophy.</param>
internal readonly record struct DuelPrizeCurrencyScaler(Currency Currency, float DuelRankDifferenceMultiplier, float DuelRankMultiplier)
{
    public float Scale(float amount, int trophies) => amount + DuelRankMultiplier * trophies;

    /// <summary>Replaces the prizes in this currency with larger ones, which move to the end of the list.</summary>
    public void ScaleCurrency(List<Prize> prizes, int trophies)
    {
        foreach (var prize in prizes.ToArray())
        {
            if (prize.PrizeType != Prize.Type.Currency || prize.CurrencyAmount.Currency != Currency) continue;
            var amount = (int)Scale(prize.CurrencyAmount.IntValue, trophies);
            prizes.Remove(prize);
            prizes.Add(new Prize(Currency.OfAmount(amount)));
        }
    }
}

/// <summary>The extra prizes for duels won on the older board. Unless some are configured, players only win their league's coins.</summary>
internal sealed partial class DuelPrizeManager : PrizeManager
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    public RankPrizeSet? RankPrizes { get; init; }
    public IReadOnlyList<DuelPrizeCurrencyScaler> CurrencyScalers { get; init; } = [];
    public List<Prize> CommonWinPrizes { get; } = [];

    protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType.Multiplayer);

    protected override List<Prize> GetPrizes(GameResults results)
    {
        List<Prize> prizes = [.. RankPrizes?.GetPrizes(results.Winner.Rank) ?? []];
        foreach (var scaler in CurrencyScalers) scaler.ScaleCurrency(prizes, CharacterManager.Player.Trophies);
        prizes.AddRange(CommonWinPrizes);
        Prize.SetPrizeSource(prizes, "Multiplayer Match", "Won in a duel");
        return prizes;
    }
}
