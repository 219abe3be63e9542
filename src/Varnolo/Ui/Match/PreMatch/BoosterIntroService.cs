using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>Introduces each kind of boost (here also called a booster) when the player receives the first one, and the perk when it's unlocked.</summary>
internal interface IBoosterIntroService : IService
{
    /// <summary>The boost to introduce next, or null if the player knows all of them.</summary>
    BoostKind? CurrentBooster { get; }

    /// <summary>Marks the current boost as known, so that it isn't introduced again.</summary>
    void MarkAsTaught();
}

/// <inheritdoc cref="IBoosterIntroService"/>
internal sealed partial class BoosterIntroService() : BaseService(autoInitialize: true), IBoosterIntroService
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }

    private PlayerProfile? _player;

    public BoostKind? CurrentBooster => _player?.FindNewBoost() is { } boost ? BoostKind.Find(boost.ID) : null;

    public void MarkAsTaught()
    {
        if (_player?.FindNewBoost() is not { } boost) return;
        _player.AddTutoredPowerUp(boost);
        InventoryManager.ReportTutorial();
        SaveGame.ScheduleSave();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(UIService.Initialize(), InventoryManager.Initialize());
        _player = await PlayerProfileLoader.Initialize();
        GameEvent.OnBossChestCompleted += CheckForNewUnlockedBooster;
        GameEvent.OnStarChestTutorialCompleted += CheckForPerkUnlocked;
    }

    /// <summary>Opens the introduction if the player has received a boost that they don't know yet.</summary>
    private void CheckForNewUnlockedBooster()
    {
        if (CurrentBooster != null) UIService.ShowPopup(PopupMenu.BoosterIntro, clearStack: true);
    }

    /// <summary>Opens the announcement of the perk, unless the player already knows it.</summary>
    private void CheckForPerkUnlocked()
    {
        if (!_player!.IsBoosterUnlocked(BoostKind.Perk.PowerupId)) UIService.ShowPopup(PopupMenu.PerkUnlock);
    }
}
