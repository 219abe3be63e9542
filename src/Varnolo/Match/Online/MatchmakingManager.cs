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

    /// <summary>The search that the player is waiting for, or null if there is none.</summary>
    private Search? _currentSearch;

    /// <summary>Completes when all searches have ended.</summary>
    private Task _allSearches = Task.CompletedTask;

    /// <summary>Raised if the player can't play in the friend's room: its code is invalid, it's already taken, or its owner doesn't join the match.</summary>
    public event Action? OnRoomFull;

    /// <summary>Raised when nobody has joined the player's own room, or the last opponent hasn't joined a rematch.</summary>
    public event Action? OnRoomClosed;

    /// <summary>Raised with whether the player has joined a friend's room, and if not, why.</summary>
    public event Action<bool, string?>? OnJoinComplete;

    public bool IsFindingMatch => _currentSearch != null;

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

    /// <summary>Searches for a stranger.</summary>
    public void FindStranger(float seconds) => Start(seconds, PvPManager.FindStranger);

    /// <summary>Joins a friend's room.</summary>
    public void JoinFriend(string roomCode, float seconds)
    {
        // Handlers that subscribe after the start of a search aren't called for it. The same goes for the methods below.
        var roomFull = OnRoomFull;
        var joinComplete = OnJoinComplete;
        Start(seconds, (duration, cancellation) => PvPManager.JoinFriend(duration, roomCode, roomFull, joinComplete, cancellation));
    }

    /// <summary>Waits for a friend in the player's own room.</summary>
    public void WaitForFriend(float seconds)
    {
        var roomClosed = OnRoomClosed;
        Start(seconds, (duration, cancellation) => PvPManager.WaitForFriend(duration, roomClosed, cancellation));
    }

    /// <summary>Asks the last opponent for a rematch.</summary>
    public void FindRematch(string lastMatchId, float seconds)
    {
        var roomClosed = OnRoomClosed;
        Start(seconds, (duration, cancellation) => PvPManager.FindRematch(duration, lastMatchId, roomClosed, cancellation));
    }

    /// <summary>Cancels the search that the player is waiting for, if there is one.</summary>
    public void CancelFind()
    {
        if (_currentSearch is not { } search) return;
        _currentSearch = null;
        TriggerFindingMatchUpdatedListeners(false);
        search.Cancellation.Cancel();
    }

    public void SubscribeToMatchFound(Action found) => PvPManager.OnFindMatchComplete += found;

    /// <summary>Calls the action when a search ends without a match, but not when the player has already started another search.</summary>
    public void SubscribeToMatchCancel(Action cancelled) => PvPManager.OnCancelMatchmaking += () =>
    {
        // The next search only begins after this one has ended.
        var hasStartedAnother = _currentSearch is { HasBegun: false };
        if (!hasStartedAnother) cancelled();
    };

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        Hooks.OnApplicationQuitEvent += Leave;
        Own(new Subscription(() => _currentSearch?.Cancellation.Cancel()), new Subscription(() => Hooks.OnApplicationQuitEvent -= Leave));
    }

    protected override Task OnInitialize() => PvPManager.Initialize();

    /// <summary>
    /// Cancels the search when the program ends, and informs the cloud. Otherwise, the cloud could pair an opponent with a player who has left.
    /// </summary>
    private void Leave()
    {
        _currentSearch?.Cancellation.Cancel();
        Stage.Current.FinishBeforeExit(Task.WhenAny(_allSearches, Task.Delay(ExitTimeout)));
    }

    /// <param name="find">Searches for the given time. Returns the match's ID, or null if there is no match.</param>
    private void Start(float seconds, Func<TimeSpan, CancellationToken, Task<string?>> find)
    {
        if (IsFindingMatch) return;
        var search = new Search();
        _currentSearch = search;
        TriggerFindingMatchUpdatedListeners(true);
        EarlierSearches = _allSearches;
        // Completes after the earlier searches, because it waits for them.
        _allSearches = RunAfter(EarlierSearches, search, () => find(TimeSpan.FromSeconds(seconds), search.Cancellation.Token));
        _allSearches.LogFailure("[MatchmakingManager] The search failed");
    }

    private async Task RunAfter(Task earlierSearches, Search search, Func<Task<string?>> find)
    {
        try
        {
            // An earlier search that was cancelled may still have to inform the cloud, or may have found a match after all.
            await earlierSearches.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
            search.HasBegun = true;
            if (search.Cancellation.IsCancellationRequested) return;
            var matchId = await find();
            // The player may have cancelled too late and started another search. That one ends too, because they have a match now.
            if (matchId != null) CancelFind();
        }
        finally
        {
            // After a failure, only end this search, not one that the player has started since.
            if (_currentSearch == search) CancelFind();
        }
    }

    private sealed class Search
    {
        public CancellationTokenSource Cancellation { get; } = new();

        /// <summary>False while it's waiting for an earlier search to end.</summary>
        public bool HasBegun { get; set; }
    }
}
