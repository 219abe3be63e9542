/*
 * Waits until the screens have started, does the launch work, then picks a way into the game from
 * GameOptions.Current.Screen. StartGame is the usual way, reached directly or once a requested
 * popup has closed, and it hands over to OnboardSequenceManager. Both async methods check
 * IsDestroyed after awaiting, since the scene may be unloaded in the meantime.
 */
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking.Game;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>Opens the player's first screen: their next level, the map, or the screen that a developer has requested.</summary>
internal sealed partial class FirstScreen : StageletServiceReceiver
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ApplicationLoadedTracking LoadedTracking { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial TutorialService TutorialService { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial ISagaService SagaService { get; }

    protected override async void Start()
    {
        await MainScene.StartScreens();
        if (IsDestroyed) return;
        LoadedTracking.OnMainScene().LogFailure("[FirstScreen] Could not report that the game has loaded");
        SaveGameManager.StartNewDayIfNeeded();
        Node.Add(WidgetWarmUp.Build());
        if (Stage.PaintsAhead) CodeWarmUp.Begin();
        switch (GameOptions.Current.Screen)
        {
            // While the map is locked, PreMatch fails this condition and is tried as an ordinary
            // popup in the next case.
            case PopupMenu.PreMatch when UIService.IsSagaMapUnlocked:
                // This popup describes a level.
                SagaService.SagaNodeOpened(PlayerState.NextLevel);
                break;
            case PopupMenu popup when UIService.HasView(popup):
                // New players have no map behind the popup, so their level starts when it has closed.
                UIService.OnPopupClosed += StartGame;
                UIService.ShowPopup(popup);
                break;
            case GameMenu menu:
                UIService.GoToMenu(menu);
                break;
            // Reached when Screen is null, but also for a popup that has no view.
            default:
                StartGame();
                break;
        }
    }

    private async void StartGame()
    {
        // Unsubscribing first keeps later popups from starting the game again when they close.
        // Coming from the default case, nothing is subscribed and this does nothing.
        UIService.OnPopupClosed -= StartGame;
        await TutorialService.AwaitScene();
        if (!IsDestroyed) OnboardSequenceManager.Instance!.Init();
    }
}
