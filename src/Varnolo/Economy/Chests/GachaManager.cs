using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Rewards;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Chests;

/// <summary>A part of the screen from which the player opens chests.</summary>
public interface GachaBoxOpener
{
    /// <summary>Where the animation of the chest starts.</summary>
    Stagenode? BoxDisplayMoveSource { get; }
}

/// <summary>
/// Opens chests, and fills the star chest. Some names call any chest a "gacha box". The contents are drawn and saved immediately. They're granted after the
/// last card has been shown, or at the next launch if the player left before that.
/// </summary>
public sealed partial class GachaManager() : BaseService(autoInitialize: true)
{
    /// <summary>A screen that shows the chests that the player opens.</summary>
    public interface OpenGachaBoxListener
    {
        /// <summary>Shows the chests one after another and calls <see cref="CompleteChest"/> after the last card of each.</summary>
        void OnOpenGachaBox(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener);
    }

    public interface OpenGachaBoxCompleteListener
    {
        /// <summary>Called when the player has received the contents of a chest.</summary>
        void OnOpenGachaBoxComplete();
    }

    /// <summary>How many stars fill the player's first star chest, and each of the later ones.</summary>
    public const int TutorialStarBoxStars = 9, StarBoxStars = 15;

    private readonly ListenerList<OpenGachaBoxListener> _openListeners = new(nameof(GachaManager));
    private readonly ListenerList<OpenGachaBoxCompleteListener> _completeListeners = new(nameof(GachaManager));
    private readonly Queue<OpenedChest> _openedChests = new();

    [Injected] private partial IChestConfigProvider Chests { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    /// <summary>The star chest that was drawn for the player's next level. Null if none has been drawn since the last one was opened.</summary>
    private (int Level, Chest Chest)? _drawnStarChest;

    /// <summary>Raised after a chest's last card, with the chest's type and contents.</summary>
    public event Action<string, IReadOnlyList<Prize>>? OnChestOpenedComplete;

    public event Action? OnStarAdded;

    /// <summary>The number of stars that the next star chest needs. The player's first one needs fewer.</summary>
    public int UnlockStars => Player.HasOpenedStarChest ? StarBoxStars : TutorialStarBoxStars;

    /// <summary>Whether the player has enough stars to open the star chest.</summary>
    public bool IsStarChestFull => GetStars() >= UnlockStars;

    /// <summary>Whether the tutorial should explain the star chest, because the player's first one is full.</summary>
    public bool IsStarTutorialOn => IsStarChestFull && !Player.HasOpenedStarChest;

    private PlayerProfile Player => CharacterManager.Player;

    public int GetStars() => Player.Stars;

    public void AddStars(int stars)
    {
        if (stars == 0) return;
        Player.Stars += stars;
        PlayerState.ScheduleSave();
        OnStarAdded?.Invoke();
    }

    /// <summary>Returns the star chest that the player opens next. It's only drawn once per level, so they get the one that they were shown.</summary>
    public Chest GetStarChest()
    {
        if (!Player.HasOpenedStarChest) return OrDefault(Chests.GetChest("firststar"));
        var level = PlayerState.NextLevel;
        if (_drawnStarChest?.Level != level) _drawnStarChest = (level, OrDefault(GetChest("star", level)));
        return _drawnStarChest.Value.Chest;
    }

    /// <summary>Draws a chest of the type that is available at the level. Returns <see cref="Chest.None"/> if there is none.</summary>
    public Chest GetChest(string type, int level)
    {
        Chest[] available = [.. Chests.GetChestsOfType(type).Where(chest => chest.HasLevel(level))];
        var drawn = Chest.SelectChestFromFilteredList(available);
        return Unpacker.AdaptToPlayer(drawn);
    }

    /// <summary>Opens the star chest if it's full, and empties it. Surplus stars are lost.</summary>
    public bool OpenStarChest(GachaBoxOpener? opener = null)
    {
        if (!IsStarChestFull) return false;
        var chest = GetStarChest();
        _drawnStarChest = null;
        Player.RememberOpenedStarChest();
        Player.Stars = 0;
        OpenChest(chest, opener);
        return true;
    }

    /// <summary>Opens a chest.</summary>
    public void OpenChest(Chest chest, GachaBoxOpener? opener = null) => OpenChests([chest], opener);

    /// <summary>Draws and saves the contents of the chests, and shows them one after another.</summary>
    public void OpenChests(IEnumerable<Chest> chests, GachaBoxOpener? opener = null)
    {
        var results = new List<ChestDrawResult>();
        foreach (var chest in chests.Where(static chest => chest != Chest.None))
        {
            var rewards = Unpacker.DrawWonRewards(chest);
            var result = new ChestDrawResult(chest, [.. Unpacker.ToPrizes(chest, rewards)]);
            var rewardKey = PendingRewards.HoldNew("chest", rewards);
            _openedChests.Enqueue(new(result, rewardKey));
            results.Add(result);
        }
        if (results.Count == 0) return;
        Show(results, opener);
    }

    /// <summary>Shows rewards that a purchase has already granted as the contents of a chest.</summary>
    public void OpenChestFromRewardData(RewardData rewardData, Chest chest, GachaBoxOpener? opener = null)
    {
        var result = Unpacker.Pack(chest, rewardData);
        _openedChests.Enqueue(new(result, RewardKey: null));
        Show([result], opener);
    }

    /// <summary>Grants the contents of the next opened chest. Call this after its last card.</summary>
    public void CompleteChest()
    {
        if (!_openedChests.TryDequeue(out var chest)) return;
        if (chest.RewardKey != null) PendingRewards.Settle(chest.RewardKey);
        OnChestOpenedComplete?.Invoke(chest.Result.Chest.Type, [.. chest.Result.RarePrizes.Select(static prize => prize.Prize)]);
        _completeListeners.Notify(static listener => listener.OnOpenGachaBoxComplete());
        PlayerState.ScheduleSave();
    }

    public void AddOpenGachaBoxListener(OpenGachaBoxListener listener) => _openListeners.AddOnce(listener);

    public void RemoveOpenGachaBoxListener(OpenGachaBoxListener listener) => _openListeners.Remove(listener);

    public void AddOpenGachaBoxCompleteListener(OpenGachaBoxCompleteListener listener) => _completeListeners.AddOnce(listener);

    public void RemoveOpenGachaBoxCompleteListener(OpenGachaBoxCompleteListener listener) => _completeListeners.Remove(listener);

    protected override async Task OnInitialize()
    {
        GameEvent.OnLevelSettled += outcome => AddStars(outcome.ChestStars);
        await Task.WhenAll(Chests.Initialize(), Unpacker.Initialize(), PendingRewards.Initialize());
    }

    private Chest OrDefault(Chest chest)
    {
        if (chest != Chest.None) return chest;
        Log.Error("[GachaManager] No star chest for this level; using the default one");
        return Chests.GetDefault();
    }

    private void Show(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener)
    {
        var hasScreen = !_openListeners.Current.IsEmpty;
        if (!hasScreen)
        {
            // Nobody will see the cards, so grant the contents of each chest immediately.
            for (var i = 0; i < results.Count; i++) CompleteChest();
            return;
        }
        _openListeners.Notify((results, opener), static (listener, opening) => listener.OnOpenGachaBox(opening.results, opening.opener));
    }

    /// <summary>A chest that is being shown or will be next.</summary>
    /// <param name="RewardKey">The key of its contents in <see cref="IPendingRewards"/>, or null if the player already has them.</param>
    private sealed record OpenedChest(ChestDrawResult Result, string? RewardKey);
}
