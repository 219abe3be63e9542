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
    private DateTimeOffset? _lostSince;

    /// <summary>Identifies this match's game, because every game on the board has a terms object of its own. Null before the start.</summary>
    private GameTerms? _startedTerms;

    /// <summary>Whether the player's current or next turn may have begun before they saw it. If so, the referee knows how much time is left.</summary>
    private bool _mayHaveMissedOwnTurn = true;

    /// <summary>Whether the board is playing this match's game, not a later one.</summary>
    private bool IsGameRunning => flow.IsPlaying && ReferenceEquals(flow.Terms, _startedTerms);

    public bool IsReconnecting => _lostSince is { } lostSince && GameClock.Instance.GetUtcNow() - lostSince >= NoticeDelay;

    public float? SecondsUntilOpponentIsGone
    {
        get
        {
            var isOpponentsTurn = flow is { IsTurn: true, ActivePlayer.IsPlayerControlled: false };
            var clock = flow.Clock;
            return isOpponentsTurn && clock.HasTimeLimit && clock.Remaining < clock.OpponentTimeBuffer ? clock.Remaining : null;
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
        _startedTerms = flow.Terms;
        Watch().LogFailure("[OlderPvPMatchService] Could not monitor the connection");
    }

    /// <param name="seconds">The length of this frame.</param>
    public void Update(float seconds)
    {
        if (_missedTime.DetectSleep(seconds)) _mayHaveMissedOwnTurn = true;
    }

    /// <summary>Called when the opponent hasn't moved in time.</summary>
    public Task ReportSilence() => _silence.Report(isDisconnected: () => _lostSince != null);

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
        cloud.OnConnected += ExpectMissedTurn;
        using var connectionSubscription = new Subscription(() => cloud.OnConnected -= ExpectMissedTurn);
        while (IsGameRunning)
        {
            if (await cloud.Check() != CloudStatus.Available) _lostSince ??= GameClock.Instance.GetUtcNow();
            else
            {
                var hasReconnected = _lostSince != null;
                _lostSince = null;
                await CorrectClock(hasReconnected);
            }
            await Task.Delay(CheckPause, GameClock.Instance);
        }

        void ExpectMissedTurn() => _mayHaveMissedOwnTurn = true;
    }

    /// <summary>Corrects the clock if this machine may have missed part of the turn.</summary>
    private async Task CorrectClock(bool hasReconnected)
    {
        if (hasReconnected) _mayHaveMissedOwnTurn = true;
        if (flow is not { IsTurn: true, ActivePlayer: { } player }) return;
        if (player.IsPlayerControlled && _mayHaveMissedOwnTurn) await CorrectOwnTurn();
        else if (!player.IsPlayerControlled && hasReconnected) await ProlongOpponentsTurn();
    }

    private async Task CorrectOwnTurn()
    {
        if (await RequestTimeLeft() is not { } secondsLeft) return;
        flow.Clock.SetTimeLeft(RefereeClock.GetSecondsToShow(secondsLeft));
        _mayHaveMissedOwnTurn = false;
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
