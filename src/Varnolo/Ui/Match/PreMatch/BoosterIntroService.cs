using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>Sees to it that the player gets to know each boost when the first one of its kind arrives.</summary>
public interface IBoosterIntroService : IService
{
    /// <summary>The boost that is to be introduced; null when all are known.</summary>
    BoostKind? CurrentBooster { get; }

    /// <summary>The player has seen it, and does not meet it again.</summary>
    void MarkAsTaught();
}

/// <inheritdoc cref="IBoosterIntroService"/>
public sealed class BoosterIntroService() : BaseService(autoInitialize: true), IBoosterIntroService
{
    private const string Perk = "perk_take_ball";

    private UIService _uiService = null!;
    private GameEvent _gameEvent = null!;
    private PlayerProfileLoader _playerProfileLoader = null!;
    private ISaveGame _saveGame = null!;
    private PlayerProfile? _player;

    public BoostKind? CurrentBooster => FindNewBoost() is { } powerup ? BoostKind.Find(powerup.ID) : null;

    public void MarkAsTaught()
    {
        if (FindNewBoost() is not { } powerup) return;
        _player!.AddTutoredPowerUp(powerup);
        _saveGame.ScheduleSave();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _gameEvent);
        dependencyResolver.Inject(out _playerProfileLoader);
        dependencyResolver.Inject(out _saveGame);
    }

    protected override async Task OnInitialize()
    {
        await _uiService.Initialize();
        _player = await _playerProfileLoader.Initialize();
        _gameEvent.OnBossChestCompleted += CheckForNewUnlockedBooster;
        _gameEvent.OnStarChestTutorialCompleted += CheckForPerkUnlocked;
    }

    private Powerup? FindNewBoost() => _player?.MultiWareInventory.MultiItems
        .Select(static item => item.Ware?.GetContent<Powerup>())
        .FirstOrDefault(powerup => powerup is { IsPerk: false } && BoostKind.Find(powerup.ID) != null && !_player.IsBoosterUnlocked(powerup.ID));

    private void CheckForNewUnlockedBooster()
    {
        if (CurrentBooster != null) _uiService.ShowPopup(PopupMenu.BoosterIntro, clearStack: true);
    }

    private void CheckForPerkUnlocked()
    {
        if (!_player!.IsBoosterUnlocked(Perk)) _uiService.ShowPopup(PopupMenu.PerkUnlock);
    }
}
