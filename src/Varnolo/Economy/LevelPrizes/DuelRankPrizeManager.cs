using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Ranks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Prizes;

namespace Varnolo.Economy.LevelPrizes;

/// <summary>
/// Grants the prizes for each step that the player reaches in the leagues, but only once. Gems are granted immediately, and chests by <see cref="OpenChests"/>.
/// </summary>
public sealed partial class DuelRankPrizeManager : PrizeManager, RankRedeemedListener
{
    [Injected] private partial DuelRankManager DuelRankManager { get; }
    [Injected] private partial DuelSettlement Settlement { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IChestConfigProvider Chests { get; }
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType.PvP);

    /// <summary>Returns the ID under which the player's profile records that they have received a league step's chest.</summary>
    internal static string GetChestId(int stepNumber) => $"duel_chest_{stepNumber}";

    /// <summary>Opens the chests of the leagues that the player has reached.</summary>
    /// <returns>Whether any chest was opened.</returns>
    public bool OpenChests()
    {
        var player = CharacterManager.Player;
        // Use the player's highest number of trophies, because they may have dropped out of the league before opening its chests.
        var reachedStepNumber = LeaguesConfig.GetLeagueFromTrophies(player.MostTrophies);
        // The steps of all leagues are numbered consecutively, and a step's League is its number.
        var steps = LeaguesConfig.Leagues.Values
            .Where(step => step.Number <= reachedStepNumber && step.RankUpChest != null && !player.IsClaimed(GetChestId(step.Number)))
            .ToArray();
        if (steps.Length == 0) return false;
        foreach (var step in steps) player.Claim(GetChestId(step.Number));
        GachaManager.OpenBoxes(steps.Select(step => Chests.GetChest(step.RankUpChest!)));
        SaveGame.ScheduleSave();
        return true;
    }

    public void OnRankRedeemed()
    {
        if (Settlement.LastOutcome is not { Type: GameType.PvP } outcome) return;
        var results = new GameResults { Parameters = new() { GameId = outcome.MatchId, Type = GameType.PvP }, Losers = [] };
        // The older board prepares its results before the trophies are updated, so the prizes may still be missing.
        if (GetClaimedPrizes(outcome.MatchId).Count == 0) OnGameResultPreparation(results);
        ClaimPrizes(results);
    }

    /// <summary>Returns copies that aren't marked as unique, so that prizes are still shown after they were claimed.</summary>
    protected override List<Prize> OnGetClaimedPrizes(List<Prize> prizes) => PrizeService.GetNonUniqueCopies(prizes);

    protected override List<Prize> GetPrizes(GameResults results)
    {
        // Don't combine the prizes of several steps, because each prize is recorded as claimed separately.
        var allPrizes = DuelRankManager.GetReachedDuelSubRanks().SelectMany(static step => step.GetRankUpPrizes());
        var prizes = PrizeService.FilterOutUniqueAndClaimed(allPrizes);
        Prize.SetPrizeSource(prizes, "Rank Up", "Won in the leagues");
        return prizes;
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(base.OnInitialize(), DuelRankManager.Initialize(), Chests.Initialize());
        DuelRankManager.AddRankRedeemedListener(this);
    }
}
