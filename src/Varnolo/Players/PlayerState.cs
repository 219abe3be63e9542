using Varnolo.Core.Services;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;

namespace Varnolo.Players;

/// <summary>
/// Provides the player's progress and possessions to other code: next level, stars,
/// attempts and wallet. <see cref="SaveGameManager"/> stores them.
/// </summary>
public sealed partial class PlayerState() : BaseService(autoInitialize: false), ISaveGame, INextLevelProvider, INodeSaveDataProvider
{
    [Injected] private partial SaveGameManager Records { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] public partial IWalletDataProvider Wallet { get; }

    public int NextLevel => SavedProgress.NextLevel;

    /// <summary>The same as <see cref="NextLevel"/>, for the map.</summary>
    public int MaxPlayerProgress => NextLevel;

    public int NextBossChest
    {
        get => SavedProgress.NextBossChest;
        set => SavedProgress.NextBossChest = value;
    }

    public int TotalStars => Progress.GetTotalStars();

    /// <summary>The number of consecutive wins and losses.</summary>
    public PlayerStats Streaks => Records.PlayerStats;

    /// <summary>The player's progress in the main saga.</summary>
    public SagaProgressionFacade Progress => new(SavedProgress, this);

    /// <summary>The saved record that <see cref="Progress"/> reads and changes.</summary>
    private SagaProgression SavedProgress => Records.MainSagaProgression;

    /// <summary>The second record of the progress, in the player's profile. Only its attempts are used. Null before the save is loaded.</summary>
    private CharacterNodeProgressSet? NodeProgress => CharacterManager.Player?.GetCharacterNodeProgressSet(SaveGameManager.CHALLENGER_PROGRESS_ID);

    /// <summary>Returns how many stars the player has on a level.</summary>
    public int GetRank(int level) => Progress.GetStarsForLevel(level);

    public ChestNodeState GetChestState(int level)
    {
        if (level < NextBossChest) return ChestNodeState.Completed;
        var isBossDefeated = level < NextLevel;
        return level == NextBossChest && isBossDefeated ? ChestNodeState.Available : ChestNodeState.Locked;
    }

    /// <summary>Returns how often the level has been played, or null if it was never unlocked.</summary>
    public int? GetAttempts(int level) => NodeProgress?.UnlockedLevels.Find(progress => progress.Level == level)?.NumberOfTimesPlayed;

    /// <summary>Counts a match on the level, won or lost. A worse result doesn't reduce the stars.</summary>
    public void CountMatch(int level, int stars)
    {
        // Update both places where the save stores attempts. Only the number in the profile is used.
        NodeProgress!.CountMatch(level);
        Progress.SetLevelResult(level, stars);
    }

    /// <summary>
    /// Returns the progress in a saga, or null if it isn't saved. Don't keep the object, because loading replaces the progress.
    /// </summary>
    public SagaProgressionFacade? GetProgress(string sagaId) => Records.GetSagaProgression(sagaId) is { } progression ? new(progression, this) : null;

    public void ScheduleSave() => Records.ScheduleSave();

    public void SaveNow() => Records.SaveGame();

    protected override Task OnInitialize() => Records.Initialize();
}
