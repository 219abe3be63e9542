using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

/// <summary>A headless game that plays whole matches through a cloud. It sows at random, and its boards must match the referee's.</summary>
internal sealed class OnlinePlayer(IDocumentStore documents, ICloudFunctions functions, string name, int seed = 0) : IDisposable
{
    private readonly Lock _lock = new();
    private readonly System.Random _random = new(seed);
    private readonly TaskCompletionSource<DuelResult> _result = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly List<IDisposable> _listeners = [];
    private DuelClient? _client;
    private DuelResult? _reportedResult;

    public string Name { get; } = name;
    public DuelTerms? Terms { get; private set; }
    public DuelBoard? Board { get; private set; }

    /// <summary>The result of the match as reported by the cloud.</summary>
    public Task<DuelResult> Result => _result.Task;

    /// <summary>How long the player thinks before each move.</summary>
    public Func<TimeSpan> Pace { get; set; } = static () => TimeSpan.Zero;

    /// <summary>How long the player waits before resending an action that didn't get through.</summary>
    public TimeSpan RetryPause { get; init; } = TimeSpan.FromSeconds(1);

    /// <summary>The number of accepted actions of both players received so far.</summary>
    public int Received { get; private set; }

    /// <summary>Whether the cloud has confirmed an action of this player.</summary>
    public bool HasMoved { get; private set; }

    /// <summary>Called with each accepted action when it's received.</summary>
    public Action<int, DuelAction>? OnAction { get; init; }

    /// <summary>Called with each of this player's own actions when it's sent.</summary>
    public Action<int, DuelAction>? OnSend { get; init; }

    /// <summary>Called with each of this player's own actions when the cloud has confirmed it.</summary>
    public Action<int, DuelAction>? OnAccepted { get; init; }

    private static CloudPath PlayerMatches => CloudPath.Of(FirestoreConstants.PlayerMatchesCollectionName);

    /// <summary>Searches for a stranger, or enters a friend's room.</summary>
    /// <param name="code">The code of the room. For a rematch, the ID of the last match.</param>
    public Task Enter(string code = "") =>
        documents.Set(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, Name), new { level = 10, room_code = code });

    /// <returns>The code of the room.</returns>
    public async Task<string> OpenRoom()
    {
        var response = await functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.CreateMatchQueueEntry,
            new Dictionary<string, object?> { ["playerID"] = Name, ["playerLevel"] = 10 });
        return (string)((IReadOnlyDictionary<string, object?>)response!)["roomID"]!;
    }

    /// <summary>Returns the ID of the match that the cloud has found for this player.</summary>
    /// <param name="after">The ID of the player's last match, which is ignored.</param>
    public async Task<string> WaitForMatch(string? after = null)
    {
        var found = new TaskCompletionSource<string>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listener = documents.Listen(PlayerMatches.Child(Name), invitation =>
        {
            if (invitation.TryGet<string>("Match.id", out var id) && id != after) found.TrySetResult(id);
        });
        return await found.Task;
    }

    /// <summary>Joins the match and starts playing it to the end.</summary>
    public async Task Play(string matchId)
    {
        Terms = DuelDocument.ReadTerms(await documents.Read(DuelDocument.GetPath(matchId)));
        await documents.Write([DuelDocument.CreatePresenceWrite(Terms, Name)]);
        _client = new(Terms, Name);
        Board = _client.Replay();
        _client.OnSend += Send;
        _client.OnShow += action =>
        {
            if (!Board.TryPlay(action)) throw new InvalidOperationException($"{action} was accepted, but cannot be played");
        };
        _client.OnCorrect += () => Board = _client.Replay();
        lock (_listeners)
        {
            _listeners.Add(documents.Listen(DuelDocument.GetPath(matchId), match =>
            {
                lock (_lock) _reportedResult = DuelDocument.ReadResult(match);
                TryFinish();
            }));
            _listeners.Add(documents.ListenAll(DuelDocument.GetRecordPath(matchId), Receive));
        }
        MakeRandomMove();
    }

    /// <summary>Sends an action that isn't a move, for example that a player has left.</summary>
    public void Report(DuelAction action)
    {
        lock (_lock) _client!.Report(action);
    }

    public void Dispose()
    {
        lock (_listeners) _listeners.ForEach(static listener => listener.Dispose());
    }

    private void Receive(IReadOnlyList<CloudDocument> entries)
    {
        lock (_lock)
            foreach (var entry in entries)
            {
                if (!DuelDocument.TryReadAction(entry, out var number, out var action)) continue;
                Received++;
                OnAction?.Invoke(number, action);
                _client!.OnAction(number, action);
            }
        TryFinish();
        MakeRandomMove();
    }

    /// <summary>Ends the match once the last action has been received as well, because the result may arrive first.</summary>
    private void TryFinish()
    {
        lock (_lock)
            if (_reportedResult is { } result && (result.IsVoid || Board!.HasEnded)) _result.TrySetResult(result);
    }

    /// <summary>Makes one move. The next move follows when the referee has recorded this one.</summary>
    private async void MakeRandomMove()
    {
        if (!CanMove()) return;
        var pace = Pace();
        if (pace > TimeSpan.Zero) await Task.Delay(pace);
        lock (_lock)
        {
            if (!CanMove()) return;
            foreach (var slot in Enumerable.Range(0, 6).OrderBy(_ => _random.Next()))
            {
                var action = new DuelAction { Kind = DuelActionKind.Sow, Player = Name, Slot = slot };
                if (!Board!.TryPlay(action)) continue;
                _client!.MoveOwn(action);
                return;
            }
        }
    }

    private bool CanMove()
    {
        lock (_lock) return !_client!.HasUnconfirmedMoves && Board!.TurnPlayer == Name;
    }

    private async void Send(int number, DuelAction action)
    {
        OnSend?.Invoke(number, action);
        try
        {
            await documents.Write([DuelDocument.CreateActionWrite(Terms!.MatchId, Name, number, action)]);
            HasMoved = true;
            OnAccepted?.Invoke(number, action);
        }
        catch (CloudException exception) when (exception.Code == CloudError.FailedPrecondition)
        {
            lock (_lock) _client!.OnRefused(number);
            MakeRandomMove();
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
        {
            await Task.Delay(RetryPause);
            lock (_lock) _client!.OnReconnected();
        }
    }
}
