using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;

namespace Varnolo.Match.Online;

public interface FindingMatchUpdatedListener
{
    void OnFindingMatchUpdated(bool isFindingMatch);
}

/// <summary>Starts and ends the search for a match. Only one search runs at a time, and a failed search doesn't block the next.</summary>
public sealed partial class MatchmakingManager() : BaseService(autoInitialize: false)
{
    private static readonly TimeSpan ExitTimeout = TimeSpan.FromSeconds(1);

    private readonly List<FindingMatchUpdatedListener> _listeners = [];

    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    /// <summary>The search that the player is waiting for. Null if there is none.</summary>
    private CancellationTokenSource? _search;

    /// <summary>The search that was started last. If it was cancelled, it may still be informing the cloud, and the next one waits for it.</summary>
    private CancellationTokenSource? _runningSearch;

    private Task _lastSearch = Task.CompletedTask;

    /// <summary>Raised if the room code is invalid, the room is already taken, or its owner doesn't join the match.</summary>
    public event Action? OnRoomFull;

    /// <summary>Raised when nobody has joined the player's own room, or the last opponent hasn't joined a rematch.</summary>
    public event Action? OnRoomClosed;

    /// <summary>Raised with whether the player has joined a friend's room, and if not, why.</summary>
    public event Action<bool, string?>? OnJoinComplete;

    public bool IsFindingMatch => _search != null;

    /// <summary>Completes when the searches before the current one have sent all their updates to the cloud.</summary>
    public Task EarlierSearches { get; private set; } = Task.CompletedTask;

    public void AddFindingMatchUpdatedListener(FindingMatchUpdatedListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void RemoveFindingMatchUpdatedListener(FindingMatchUpdatedListener listener) => _listeners.Remove(listener);

    public void TriggerFindingMatchUpdatedListeners(bool isFindingMatch)
    {
        foreach (var listener in _listeners.ToArray()) listener.OnFindingMatchUpdated(isFindingMatch);
    }

    /// <param name="roomCode">Ignored, because any opponent will do.</param>
    public void FindMatch(string roomCode, float matchmakingDurationSeconds) => Search(matchmakingDurationSeconds, PvPManager.FindMatch);

    public void JoinPwFMatch(string roomCode, float matchmakingDurationSeconds)
    {
        var roomFull = OnRoomFull;
        var joinComplete = OnJoinComplete;
        Search(matchmakingDurationSeconds, (duration, cancellation) => PvPManager.JoinPwFMatch(duration, roomCode, roomFull, joinComplete, cancellation));
    }

    public void CreatePwFMatch(float matchmakingDurationSeconds)
    {
        var roomClosed = OnRoomClosed;
        Search(matchmakingDurationSeconds, (duration, cancellation) => PvPManager.CreatePwFMatch(duration, roomClosed, cancellation));
    }

    /// <summary>Asks the last opponent for a rematch.</summary>
    public void FindRematch(string lastMatchId, float matchmakingDurationSeconds)
    {
        var roomClosed = OnRoomClosed;
        Search(matchmakingDurationSeconds, (duration, cancellation) => PvPManager.FindRematch(duration, lastMatchId, roomClosed, cancellation));
    }

    public void CancelFind()
    {
        if (_search is not { } search) return;
        _search = null;
        TriggerFindingMatchUpdatedListeners(false);
        search.Cancel();
    }

    public void SubscribeToMatchFound(Action found) => PvPManager.OnFindMatchComplete += found;

    /// <summary>Calls the action when a search ends without a match, but not when the player has already started another search.</summary>
    public void SubscribeToMatchCancel(Action cancelled) => PvPManager.OnCancelMatchmaking += () =>
    {
        if (_search == null || _search == _runningSearch) cancelled();
    };

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        Hooks.OnApplicationQuitEvent += Leave;
        Own(new Subscription(() => _search?.Cancel()), new Subscription(() => Hooks.OnApplicationQuitEvent -= Leave));
    }

    protected override Task OnInitialize() => PvPManager.Initialize();

    /// <summary>
    /// Cancels the search when the program ends, and informs the cloud. Otherwise, the cloud could pair an opponent with a player who has left.
    /// </summary>
    private void Leave()
    {
        _search?.Cancel();
        Stage.Current.FinishBeforeExit(Task.WhenAny(_lastSearch, Task.Delay(ExitTimeout)));
    }

    private void Search(float seconds, Func<TimeSpan, CancellationToken, Task<string?>> find)
    {
        if (IsFindingMatch) return;
        var search = new CancellationTokenSource();
        _search = search;
        TriggerFindingMatchUpdatedListeners(true);
        EarlierSearches = _lastSearch;
        _lastSearch = Run(_lastSearch);
        _lastSearch.LogFailure("[MatchmakingManager] The search failed");

        async Task Run(Task previousSearch)
        {
            try
            {
                // Wait for the cancelled search. It may still have to inform the cloud, or may have found a match after all.
                await previousSearch.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
                _runningSearch = search;
                if (!search.IsCancellationRequested && await find(TimeSpan.FromSeconds(seconds), search.Token) != null) CancelFind();
            }
            finally
            {
                // Another search may have begun since.
                if (_search == search) CancelFind();
            }
        }
    }
}
