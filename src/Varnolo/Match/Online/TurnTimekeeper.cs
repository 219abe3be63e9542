using Varnolo.Core.Timing;
using Varnolo.Match.Engine;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Keeps the board's clock in line with the referee's during one match. The board's clock only
/// displays the time, so expired turns are reported to the referee, which decides whether they count.
/// </summary>
internal sealed class TurnTimekeeper(IVarnoloCoreService board, IMatchStateService match, INetworkAdaptor adaptor, TimeProvider clock)
{
    private const float SecondsBetweenReports = 1;
    private const int MaxTimeRequests = 5;

    /// <summary>The longest wait before the first turn, whatever this machine's clock says.</summary>
    private static readonly TimeSpan MaxStartDelay = TimeSpan.FromSeconds(8);

    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1);

    private readonly MissedTime _missedTime = new(clock);
    private readonly TimeSpan _startDelay = TimeSpan.FromTicks(Math.Min((adaptor.StartsAt - clock.GetUtcNow().UtcDateTime).Ticks, MaxStartDelay.Ticks));
    private readonly long _startTimestamp = clock.GetTimestamp();
    private float _secondsSinceReport;
    private bool _hasStopped;

    /// <summary>
    /// How often the referee may still be asked how much time is left in the player's turn. It is asked until it answers, because the first
    /// requests fail if the connection broke while the machine was asleep. The number is limited because older servers never answer.
    /// </summary>
    private int _timeRequestsLeft = MaxTimeRequests;

    private bool _isRequestingTime;

    /// <summary>How long the turn player has been silent since their time ran out.</summary>
    public float SecondsOverdue { get; private set; }

    /// <summary>Whether the board is at rest and the turn player can move.</summary>
    private bool IsBoardWaiting => match.IsWaitingForMove && !board.AreListenersBusy();

    /// <param name="seconds">The length of this frame.</param>
    /// <param name="isTimingOut">Whether the referee is about to confirm that the player's time is up.</param>
    public void Update(float seconds, bool isOwnTurn, bool isTimingOut)
    {
        board.IsPaused = clock.GetElapsedTime(_startTimestamp) < _startDelay;
        if (_missedTime.DetectSleep(seconds)) ScheduleTimeRequest();
        if (isOwnTurn && ShouldRequestTimeLeft()) RequestTimeLeft().LogFailure("[PvPService] Could not request the time left in the turn");
        if (!isTimingOut) ReportExpiredTurn(seconds, isOwnTurn);
    }

    /// <summary>Called when the board's clock may be wrong. As soon as it is the player's turn, the referee is asked how much time is left.</summary>
    public void ScheduleTimeRequest() => _timeRequestsLeft = MaxTimeRequests;

    /// <summary>Called when the connection is back, because the referee has restarted the turn.</summary>
    public void Prolong(float secondsLeft)
    {
        ScheduleTimeRequest();
        if (!_hasStopped) board.ProlongTurn(secondsLeft);
    }

    /// <summary>Called when the match is over.</summary>
    public void Stop() => _hasStopped = true;

    /// <summary>Whether to ask the referee now how much time is left in the player's turn.</summary>
    private bool ShouldRequestTimeLeft()
    {
        if (_timeRequestsLeft == 0 || _isRequestingTime) return false;
        var hasTurnBegun = !board.IsPaused && IsBoardWaiting;
        // The referee only knows how much time is left once it has received all moves.
        return hasTurnBegun && adaptor.Unsent == null;
    }

    private async Task RequestTimeLeft()
    {
        _isRequestingTime = true;
        _timeRequestsLeft--;
        try
        {
            if (await adaptor.FindTimeLeft() is { } secondsLeft)
            {
                _timeRequestsLeft = 0;
                if (!_hasStopped) board.CorrectTurn(RefereeClock.GetSecondsToShow(secondsLeft));
            }
            else await Task.Delay(RetryPause, clock);
        }
        finally
        {
            _isRequestingTime = false;
        }
    }

    /// <summary>
    /// Reports a turn whose time is up, and repeats that every second until the referee has decided. The player's own turns are
    /// reported immediately, and the opponent's only if they stay silent.
    /// </summary>
    private void ReportExpiredTurn(float seconds, bool isOwnTurn)
    {
        var hasExpired = board.GetTurnTimerRemainingTime() <= 0 && IsBoardWaiting;
        if (!hasExpired)
        {
            SecondsOverdue = 0;
            // The first report of the next expired turn doesn't have to wait.
            _secondsSinceReport = SecondsBetweenReports;
            return;
        }
        SecondsOverdue += seconds;
        _secondsSinceReport += seconds;
        var hasWaitedLongEnough = isOwnTurn || SecondsOverdue >= DuelReferee.DisconnectBufferSeconds;
        if (!hasWaitedLongEnough || _secondsSinceReport < SecondsBetweenReports) return;
        _secondsSinceReport = 0;
        if (isOwnTurn) adaptor.ReportTimeOut();
        else adaptor.ReportSilentOpponent(clock.GetUtcNow().UtcDateTime.AddSeconds(-SecondsOverdue));
    }
}
