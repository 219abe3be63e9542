using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;

namespace Varnolo.Ui.Map;

/// <summary>Opens the popup of a newly unlocked level by itself, unless the player has touched the screen since the win appeared on the map.</summary>
internal sealed partial class NextLevelOpener() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial IPreMatchService? PreMatchService { get; }

    /// <summary>The level whose popup is scheduled, or 0.</summary>
    private int _scheduledLevel;

    /// <summary>When the player had last touched the screen before the popup was scheduled.</summary>
    private double _lastTouchBeforeScheduling;

    private static double LastTouch => Stage.Current.Input.Pointer.PressTime;

    private CharacterNodeManager Nodes => SagaService.MainSaga.NodeManager;

    /// <summary>Called before the map animates a win.</summary>
    public void Prepare(LevelOutcome win)
    {
        // On the first levels, the popup doesn't open by itself. The setting that says from which level on is named after the avatar.
        var opensItself = win.IsNextLevelUnlocked && PlayerState.NextLevel >= Features.GetFeatureNumber("playerAvatarUnlock");
        if (opensItself) Nodes.ExpandOnUnlock = win.Level + 1;
    }

    /// <summary>Schedules the popup when the animation of the win is over.</summary>
    /// <param name="isTouched">Whether a touch has ended the animation.</param>
    public void Schedule(bool isTouched)
    {
        var level = Nodes.ExpandOnUnlock;
        Nodes.ExpandOnUnlock = 0;
        if (isTouched || level == 0 || level != PlayerState.NextLevel) return;
        // A full star chest must be opened first, or the stars of the next level would be lost.
        var mustOpenChestFirst = PlayerState.NextBossChest < level || GachaManager.IsStarChestFull;
        if (mustOpenChestFirst || PreMatchService?.CanShowPreMatchPopup(level) != true) return;
        _scheduledLevel = level;
        _lastTouchBeforeScheduling = LastTouch;
    }

    public void Cancel() => _scheduledLevel = 0;

    /// <summary>Opens the popup if it is scheduled and the player hasn't touched the screen since.</summary>
    public void Open()
    {
        if (_scheduledLevel == 0 || _scheduledLevel != PlayerState.NextLevel) return;
        var isTouchedSince = LastTouch != _lastTouchBeforeScheduling;
        if (!isTouchedSince) SagaService.SagaNodeOpened(_scheduledLevel);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
