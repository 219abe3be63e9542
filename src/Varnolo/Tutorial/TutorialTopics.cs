using Varnolo.Core.Services;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Save.Providers;

namespace Varnolo.Tutorial;

/// <summary>
/// The topics that the game teaches: the rules of the board, and the boosts and perks. Each has a key, and becomes available at a certain level. A topic that
/// the player has learnt isn't taught again.
/// </summary>
internal sealed partial class TutorialTopics() : BaseService(autoInitialize: false)
{
    [Injected] private partial IBoardRulesUnlockConfigDataProvider BoardRules { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial PlayerState PlayerState { get; }

    private PlayerProfile? _player;

    /// <summary>Whether the player's profile is loaded. Nothing can be taught before.</summary>
    public bool IsReady => _player != null;

    /// <summary>All topics, in the order in which players need them.</summary>
    public IReadOnlyList<BoardRulesUnlockSet> All => BoardRules.Data.BoardRulesUnlockSets ?? [];

    /// <summary>
    /// Returns the key of the rule that the level introduces or, if there is none, of a boost or perk. Those are only taught at the player's next level, and
    /// not if it has a boss.
    /// </summary>
    public string? FindNew(int level)
    {
        if (BoardRules.FindTopic(level) is { } rule && !IsLearnt(rule)) return rule.Key;
        var canTeachBoost = level == PlayerState.NextLevel && SagaService.GetLevelCharacterProfile(level) is not MainCharacterProfile;
        return canTeachBoost ? FindNewBoost() : null;
    }

    /// <summary>Returns the level at which the topic becomes available.</summary>
    public int GetFirstLevel(BoardRulesUnlockSet topic)
    {
        if (topic.UnlockType == BoardRuleUnlockType.Level) return topic.UnlockCriteria?.Level ?? int.MaxValue;
        var powerupId = FindBoost(topic)?.PowerupId;
        return PowerUps.PowerUps.FirstOrDefault(row => row.Id == powerupId)?.MinLevel ?? int.MaxValue;
    }

    public bool IsAvailable(BoardRulesUnlockSet topic) => IsLearnt(topic) || PlayerState.NextLevel >= GetFirstLevel(topic);

    /// <summary>Marks the topics that returning players already know as learnt. Only happens before their first lesson.</summary>
    public void RecognizeReturningPlayer()
    {
        if (All.Any(IsLearnt)) return;
        string[] knownKeys = [.. All.Where(IsKnown).Select(static topic => topic.Key ?? "")];
        if (knownKeys.Length > 0) Progress.UpdateOldPlayerProgression(knownKeys);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(BoardRules.Initialize(), PowerUps.Initialize(), Progress.Initialize(), PlayerState.Initialize());
        _player = await PlayerProfileLoader.Initialize();
    }

    private bool IsLearnt(BoardRulesUnlockSet topic) => Progress.IsBoardRuleTutorialCompleted(topic.Key);

    /// <summary>Whether a returning player must have met the topic before.</summary>
    private bool IsKnown(BoardRulesUnlockSet topic)
    {
        if (topic.UnlockType == BoardRuleUnlockType.Level) return PlayerState.HasWon(GetFirstLevel(topic));
        if (FindBoost(topic) is not { } boost) return false;
        // A boost from the last level may be too new for the player to know it.
        var lastLevel = PlayerState.NextLevel - 1;
        return _player!.IsBoosterUnlocked(boost.PowerupId) || GetFirstLevel(topic) < lastLevel;
    }

    /// <summary>Returns the key of the first boost or perk in the loadout that the player hasn't learnt yet.</summary>
    private string? FindNewBoost()
    {
        var equippedNames = _player!.Loadout.AllBoostsAndPerks.ConvertAll(static powerup => powerup.PowerupName);
        return BoardRules.BoostTopics.Find(IsNew)?.Key;

        bool IsNew(BoardRulesUnlockSet topic) =>
            topic.UnlockCriteria?.InventoryItem is { } powerupName && equippedNames.Contains(powerupName) && !IsLearnt(topic);
    }

    private static BoostKind? FindBoost(BoardRulesUnlockSet topic) => Array.Find(BoostKind.All, kind => kind.Name == topic.UnlockCriteria?.InventoryItem);
}
