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

    /// <summary>Opens the chests of all steps that the player has reached.</summary>
    /// <returns>Whether any chest was opened.</returns>
    public bool OpenChests()
    {
        var player = CharacterManager.Player;
        // Use the player's highest number of trophies, because they may have dropped below a step before opening its chest.
        var reachedStepNumber = LeaguesConfig.GetLeagueFromTrophies(player.MostTrophies);
        var chests = new List<Chest>();
        foreach (var (stepNumber, step) in LeaguesConfig.Leagues)
        {
            var chestId = GetChestId(stepNumber);
            if (stepNumber > reachedStepNumber || step.RankUpChest == null || player.IsClaimed(chestId)) continue;
            player.Claim(chestId);
            chests.Add(Chests.GetChest(step.RankUpChest));
        }
        if (chests.Count == 0) return false;
        GachaManager.OpenChests(chests);
        SaveGame.ScheduleSave();
        return true;
    }

    public void OnRankRedeemed()
    {
        if (Settlement.LastOutcome is not { Type: GameType.PvP } outcome) return;
        // The older board determines the prizes before the trophies are updated, so those for a new step may still be missing.
        var prizes = FindPrizes(outcome.MatchId);
        if (prizes is null or [])
        {
            prizes = GetStepPrizes();
            RememberPrizes(outcome.MatchId, prizes);
        }
        ClaimPrizes(prizes);
    }

    /// <summary>Returns copies that aren't marked as unique, because the results leave out unique prizes that the player already has.</summary>
    protected override List<Prize> OnGetClaimedPrizes(List<Prize> prizes) => PrizeService.GetNonUniqueCopies(prizes);

    protected override List<Prize> GetPrizes(GameResults results) => GetStepPrizes();

    /// <summary>Returns the prizes for all steps that the player has reached, except those they already have.</summary>
    private List<Prize> GetStepPrizes()
    {
        // Don't combine the prizes of several steps, because each prize is recorded as claimed separately.
        var allPrizes = DuelRankManager.GetReachedSteps().SelectMany(static step => step.GetRankUpPrizes());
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
