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
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] public partial IWalletDataProvider Wallet { get; }

    public int NextLevel => MainSagaProgression.NextLevel;

    int INodeSaveDataProvider.MaxPlayerProgress => NextLevel;

    public int NextBossChest
    {
        get => MainSagaProgression.NextBossChest;
        set => MainSagaProgression.NextBossChest = value;
    }

    public int TotalStars => Progress.GetTotalStars();

    /// <summary>The number of consecutive wins and losses.</summary>
    public PlayerStats Streaks => SaveGameManager.PlayerStats;

    /// <summary>The player's progress in the main saga.</summary>
    public SagaProgressionFacade Progress => new(MainSagaProgression, this);

    /// <summary>The saved record that <see cref="Progress"/> reads and changes.</summary>
    private SagaProgression MainSagaProgression => SaveGameManager.MainSagaProgression;

    /// <summary>How often each level has been played, as counted in the player's profile. Null before the save is loaded.</summary>
    private CharacterNodeProgressSet? Attempts => CharacterManager.Player?.GetCharacterNodeProgressSet(SaveGameManager.CHALLENGER_PROGRESS_ID);

    /// <summary>Whether the player has won a level. Don't check its stars instead: a repaired save may have lost them.</summary>
    public bool HasWon(int level) => level < NextLevel;

    /// <summary>Returns how many stars the player has on a level.</summary>
    public int GetRank(int level) => Progress.GetStarsForLevel(level);

    public ChestNodeState GetChestState(int level)
    {
        if (level < NextBossChest) return ChestNodeState.Completed;
        return level == NextBossChest && HasWon(level) ? ChestNodeState.Available : ChestNodeState.Locked;
    }

    /// <summary>Returns how often the level has been played, or null if it was never unlocked.</summary>
    public int? GetAttempts(int level) => Attempts?.UnlockedLevels.Find(progress => progress.Level == level)?.NumberOfTimesPlayed;

    /// <summary>Counts a match on the level, won or lost. A worse result doesn't reduce the stars.</summary>
    public void CountMatch(int level, int stars)
    {
        // Update both places where the save stores attempts. Only the number in the profile is used.
        Attempts!.CountMatch(level);
        Progress.SetLevelResult(level, stars);
    }

    /// <summary>
    /// Returns the progress in a saga, or null if it isn't saved. Don't keep the object, because loading replaces the progress.
    /// </summary>
    public SagaProgressionFacade? GetProgress(string sagaId) =>
        SaveGameManager.GetSagaProgression(sagaId) is { } progression ? new(progression, this) : null;

    public void ScheduleSave() => SaveGameManager.ScheduleSave();

    public void SaveNow() => SaveGameManager.SaveGame();

    protected override Task OnInitialize() => SaveGameManager.Initialize();
}
