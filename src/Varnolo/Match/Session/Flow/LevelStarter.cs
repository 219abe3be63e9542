using Stagix;
using Varnolo.Avatars;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>Starts the levels. The player needs a life for each, and some begin with a lesson.</summary>
internal sealed partial class LevelStarter() : BaseService(autoInitialize: false)
{
    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial ITutorialService TutorialService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial LevelSettlement Settlement { get; }
    [Injected] private partial IStreakStake Streaks { get; }

    /// <summary>The opponent whose level is about to begin, also during the lesson before it. Null once the level has begun.</summary>
    private CharacterProfile? _nextOpponent;

    /// <summary>Raised when the player has selected a level and has a life for it. They may still be taking a lesson.</summary>
    public event Action<CharacterProfile>? LevelStarting;

    /// <summary>The current or last opponent.</summary>
    public CharacterProfile? CurrentOpponent { get; private set; }

    /// <summary>Whether the player is offered another try at the level, because they haven't unlocked the map to which they would return.</summary>
    public bool NeedsAnotherTry { get; private set; }

    private bool IsStartingOrPlaying => _nextOpponent != null || GameModeManager.IsInGame;

    /// <summary>Starts the level against this opponent, unless another one is starting or running. Players without lives are offered some.</summary>
    public void Start(CharacterProfile opponent)
    {
        if (IsStartingOrPlaying) return;
        if (!Lives.HasLifeFor(opponent.Level))
        {
            OfferLives();
            return;
        }
        Lives.StartMatch();
        _nextOpponent = opponent;
        NeedsAnotherTry = false;
        LevelStarting.Raise(opponent, nameof(LevelStarter));
        GameEvent.NotifySafely(() => AvatarService?.TransitionToOpponent(opponent));

        var isLessonStarted = TutorialService.TryStartLesson(opponent.Level, startGame: () => Begin(opponent));
        if (!isLessonStarted) Begin(opponent);
        // If the level could not begin, the map is already open again.
        if (!IsStartingOrPlaying) return;
        UIService.GoToMenu(GameMenu.Board);
        // Close the popup in which the player started the level.
        UIService.GoBackPopup();
    }

    /// <summary>Returns to the map. Players who have no map yet are offered another try.</summary>
    public void ReturnToMap()
    {
        var hasMap = UIService.IsSagaMapUnlocked;
        NeedsAnotherTry = !hasMap;
        UIService.GoToMenu(hasMap ? GameMenu.Saga : GameMenu.None);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void OfferLives()
    {
        TrackingManager.LogOutOfLives();
        NeedsAnotherTry = !UIService.IsSagaMapUnlocked;
        UIService.ShowPopup(PopupMenu.OutOfLives);
    }

    /// <summary>Begins the level, unless it has already begun. If that fails, returns the life and opens the map.</summary>
    private void Begin(CharacterProfile opponent)
    {
        if (_nextOpponent != opponent) return;
        CurrentOpponent = opponent;
        var hasBegun = TryBegin(opponent);
        _nextOpponent = null;
        if (hasBegun) return;
        Settlement.ReleaseLife();
        Streaks.ClearStake();
        ReturnToMap();
    }

    /// <summary>Begins the level, which puts a life and a streak at stake. Closing the game before this point costs the player nothing.</summary>
    private bool TryBegin(CharacterProfile opponent)
    {
        var saga = SagaService.MainSaga;
        try
        {
            if (saga.ReserveTickets(opponent) && saga.BeginChallenge(opponent)) return true;
            Log.Error($"[LevelStarter] Level {opponent.Level} did not start; returning the life");
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[LevelStarter] Level {opponent.Level} failed to start; returning the life");
        }
        return false;
    }
}
