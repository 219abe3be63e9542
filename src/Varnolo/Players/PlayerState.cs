using Varnolo.Core.Services;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;

namespace Varnolo.Players;

/// <summary>
/// The one door to how far the player has come and what they own: next level, stars, attempts and purse. Where and how
/// that is stored is the affair of <see cref="SaveGameManager"/>.
/// </summary>
public sealed partial class PlayerState() : BaseService(autoInitialize: false), ISaveGame, INextLevelProvider, INodeSaveDataProvider
{
    [Injected] private partial SaveGameManager Records { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] public partial IWalletDataProvider Purse { get; }

    public int NextLevel => Progression.NextLevel;

    public int MaxPlayerProgress => Progression.NextLevel;

    public int NextBossChest
    {
        get => Progression.NextBossChest;
        set => Progression.NextBossChest = value;
    }

    public int TotalStars => Progress.GetTotalStars();

    /// <summary>Matches won and lost one after the other.</summary>
    public PlayerStats Streaks => Records.PlayerStats;

    /// <summary>The way through the main saga.</summary>
    public SagaProgressionFacade Progress => new(Progression, this);

    private SagaProgression Progression => Records.MainSagaProgression;

    /// <summary>Null before the load.</summary>
    private CharacterNodeProgressSet? Nodes => CharacterManager.Player?.GetCharacterNodeProgressSet(SaveGameManager.CHALLENGER_PROGRESS_ID);

    public int GetRank(int level) => Progress.GetStarsForLevel(level);

    public ChestNodeState GetChestState(int level) => level == NextBossChest && level < NextLevel ? ChestNodeState.Available
        : level < NextBossChest ? ChestNodeState.Completed
        : ChestNodeState.Locked;

    /// <summary>How often the level was played, won or lost; null for one that was never open.</summary>
    public int? GetAttempts(int level) => Nodes?.ChallengerRanks.Find(progress => progress.Level == level)?.NumberOfTimesPlayed;

    /// <summary>Counts a match on the level, won or lost. A worse result takes no stars away.</summary>
    public void CountMatch(int level, int stars)
    {
        // The save knows attempts twice: the profile's number is the one that counts.
        Nodes!.CountMatch(level);
        Progress.SetLevelResult(level, stars);
    }

    /// <summary>The way through a saga as it is now, since loading replaces it; null for one that is not saved.</summary>
    public SagaProgressionFacade? GetProgress(string sagaId) => Records.GetSagaProgression(sagaId) is { } progression ? new(progression, this) : null;

    public void ScheduleSave() => Records.ScheduleSave();

    /// <summary>Saves at once.</summary>
    public void SaveNow() => Records.SaveGame();

    protected override Task OnInitialize() => Records.Initialize();
}
