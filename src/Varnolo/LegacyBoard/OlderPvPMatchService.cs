using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.LegacyBoard;

/// <summary>Connects the older board to the referee, and through it to an opponent on another machine.</summary>
internal sealed class OlderPvPMatchService(ICloud cloud, DuelTerms terms, BoardFlow flow) : BaseService(autoInitialize: false), IPvPMatchService
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), CheckPause = TimeSpan.FromSeconds(2);

    /// <summary>How long the connection must be lost before the player is told.</summary>
    private static readonly TimeSpan NoticeDelay = TimeSpan.FromSeconds(2);

    private readonly OpponentSilence _silence = new(cloud, terms, flow);
    private readonly MissedTime _missedTime = new(GameClock.Instance);

    /// <summary>When the connection was lost, or null while there is one.</summary>
    private DateTimeOffset? _offlineSince;

    /// <summary>The game of this match, or null before the start. Games are told apart by their terms, because each has an object of its own.</summary>
    private GameTerms? _startedGame;

    /// <summary>Whether to ask the referee how much time is left as soon as it's the player's turn, which may have begun before they saw it.</summary>
    private bool _isTimeRequestScheduled = true;

    /// <summary>Whether the board is playing this match's game, not a later one.</summary>
    private bool IsGameRunning => flow.IsPlaying && ReferenceEquals(flow.Terms, _startedGame);

    public bool IsReconnecting => _offlineSince is { } offlineSince && GameClock.Instance.GetUtcNow() - offlineSince >= NoticeDelay;

    public float? SecondsUntilOpponentIsGone
    {
        get
        {
            var isOpponentsTurn = flow is { IsTurn: true, ActivePlayer.IsPlayerControlled: false };
            var clock = flow.Clock;
            var hasOnlyBufferLeft = clock.HasTimeLimit && clock.Remaining < clock.OpponentTimeBuffer;
            return isOpponentsTurn && hasOnlyBufferLeft ? clock.Remaining : null;
        }
    }

    /// <summary>Whether the player loses if this turn times out too.</summary>
    public bool IsLastChance => flow is { IsTurn: true, ActivePlayer.IsPlayerControlled: true, Clock.IgnoredTurnsRemaining: 1 };

    public UnsentMoves? Unsent
    {
        get
        {
            var moves = Network.Unsent;
            return moves.Length > 0 ? UnsentMoves.OnOlderBoard(terms.MatchId, moves) : null;
        }
    }

    public bool HasWon => flow.Standings.Victor == flow.LocalPlayer;

    public string? AbandonedMatchId => _silence.AbandonedMatchId;

    public NetworkInterface<BoardMove> Network { get; } = new(cloud.Documents, BoardMove.TryParse) { RetryPause = RetryPause };

    /// <summary>Returns the powerups that a player may use according to the referee.</summary>
    public IPowerupStock GetPowerups(Player player) =>
        new DuelPowerups(
            PowerupRule.FromTerms(player.Id == terms.Player1 ? terms.Boosts1 : terms.Boosts2),
            player.IsPlayerControlled ? new LoadoutPowerups(player.Controller.Profile) : null);

    /// <summary>Aborts the match for a player who leaves while the board is still being set up.</summary>
    public Task Leave(string playerId) => Network.AbortMatch(terms.MatchId, playerId);

    public void StartMatch()
    {
        _startedGame = flow.Terms;
        Watch().LogFailure("[OlderPvPMatchService] Could not monitor the connection");
    }

    /// <param name="seconds">The length of this frame.</param>
    public void Update(float seconds)
    {
        if (_missedTime.DetectSleep(seconds)) ScheduleTimeRequest();
    }

    /// <summary>Called when the opponent hasn't moved in time.</summary>
    public Task ReportSilence() => _silence.Report(isDisconnected: () => _offlineSince != null);

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>
    /// Watches the connection and the match, so that players who are only waiting for the opponent notice a lost
    /// connection too. Players who were offline for too long learn here that they have lost.
    /// </summary>
    private async Task Watch()
    {
        using var matchListener = cloud.Documents.Listen(DuelDocument.GetPath(terms.MatchId), match =>
        {
            if (IsGameRunning && DuelDocument.HasLeft(match, terms, flow.LocalPlayer.Id)) flow.Exchange.ReportDisconnected();
        });
        cloud.OnConnected += ScheduleTimeRequest;
        using var connectionSubscription = new Subscription(() => cloud.OnConnected -= ScheduleTimeRequest);
        while (IsGameRunning)
        {
            if (await cloud.Check() != CloudStatus.Available) _offlineSince ??= GameClock.Instance.GetUtcNow();
            else
            {
                var hasReconnected = _offlineSince != null;
                _offlineSince = null;
                await CorrectClock(hasReconnected);
            }
            await Task.Delay(CheckPause, GameClock.Instance);
        }
    }

    private void ScheduleTimeRequest() => _isTimeRequestScheduled = true;

    /// <summary>Corrects the clock if this machine may have missed part of the turn.</summary>
    private async Task CorrectClock(bool hasReconnected)
    {
        if (hasReconnected) ScheduleTimeRequest();
        if (flow is not { IsTurn: true, ActivePlayer: { } player }) return;
        if (player.IsPlayerControlled && _isTimeRequestScheduled) await CorrectOwnTurn();
        else if (!player.IsPlayerControlled && hasReconnected) await ProlongOpponentsTurn();
    }

    private async Task CorrectOwnTurn()
    {
        if (await RequestTimeLeft() is not { } secondsLeft) return;
        flow.Clock.SetTimeLeft(RefereeClock.GetSecondsToShow(secondsLeft));
        _isTimeRequestScheduled = false;
    }

    private async Task ProlongOpponentsTurn()
    {
        if (await RequestTimeLeft() is { } secondsLeft) flow.Clock.EnsureTimeLeft(secondsLeft);
    }

    /// <summary>Returns how many seconds the referee allows for this turn, or null if that's unknown or the turn has ended during the request.</summary>
    private async Task<float?> RequestTimeLeft()
    {
        var state = flow.State;
        var secondsLeft = await RefereeClock.FindTimeLeft(cloud, terms, flow.LocalPlayer.Id);
        var isSameTurn = IsGameRunning && flow.IsTurn && flow.State == state;
        return isSameTurn ? secondsLeft : null;
    }
}
