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
    private const int MaxRequests = 5;

    /// <summary>The longest wait before the first turn, whatever this machine's clock says.</summary>
    private static readonly TimeSpan MaxStartDelay = TimeSpan.FromSeconds(8);

    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1);

    private readonly MissedTime _missedTime = new(clock);
    private readonly TimeSpan _startDelay = TimeSpan.FromTicks(Math.Min((adaptor.StartsAt - clock.GetUtcNow().UtcDateTime).Ticks, MaxStartDelay.Ticks));
    private readonly long _startTimestamp = clock.GetTimestamp();
    private float _secondsSinceReport;
    private bool _hasStopped;

    /// <summary>
    /// How many more times to ask the referee how much time is left in the player's next turn, which may have
    /// started before it was shown here. One request isn't enough: if the connection broke while the machine was
    /// asleep, the first request fails. The number is limited because older servers never answer.
    /// </summary>
    private int _requestsLeft = MaxRequests;

    private bool _isRequesting;

    /// <summary>How long the turn player has been silent since their time ran out.</summary>
    public float SecondsOverdue { get; private set; }

    /// <summary>Whether the board is at rest and the turn player can move.</summary>
    private bool IsBoardWaiting => match.IsWaitingForMove && !board.AreListenersBusy();

    /// <param name="seconds">The length of this frame.</param>
    /// <param name="isTimingOut">Whether the referee is about to confirm that the player's time is up.</param>
    public void Update(float seconds, bool isOwnTurn, bool isTimingOut)
    {
        board.IsPaused = clock.GetElapsedTime(_startTimestamp) < _startDelay;
        if (_missedTime.DetectSleep(seconds)) Check();
        if (isOwnTurn && _requestsLeft > 0 && !_isRequesting && !board.IsPaused && IsBoardWaiting && adaptor.Unsent == null)
            RequestTimeLeft().LogFailure("[PvPService] Could not request the time left in the turn");
        if (!isTimingOut) ReportExpiredTurn(seconds, isOwnTurn);
    }

    /// <summary>Asks the referee how much time is left as soon as it is the player's turn. Called when the board's clock may be wrong.</summary>
    public void Check() => _requestsLeft = MaxRequests;

    /// <summary>Called when the connection is back, because the referee has restarted the turn.</summary>
    public void Prolong(float secondsLeft)
    {
        Check();
        if (!_hasStopped) board.ProlongTurn(secondsLeft);
    }

    /// <summary>Called when the match is over.</summary>
    public void Stop() => _hasStopped = true;

    private async Task RequestTimeLeft()
    {
        _isRequesting = true;
        _requestsLeft--;
        try
        {
            if (await adaptor.FindTimeLeft() is { } secondsLeft)
            {
                _requestsLeft = 0;
                if (!_hasStopped) board.CorrectTurn(RefereeClock.GetSecondsToShow(secondsLeft));
            }
            else await Task.Delay(RetryPause, clock);
        }
        finally
        {
            _isRequesting = false;
        }
    }

    /// <summary>Reports the player's own turns immediately, and the opponent's only if they stay silent.</summary>
    private void ReportExpiredTurn(float seconds, bool isOwnTurn)
    {
        if (board.GetTurnTimerRemainingTime() > 0 || !IsBoardWaiting)
        {
            SecondsOverdue = 0;
            _secondsSinceReport = SecondsBetweenReports;
            return;
        }
        SecondsOverdue += seconds;
        _secondsSinceReport += seconds;
        if (_secondsSinceReport < SecondsBetweenReports || !isOwnTurn && SecondsOverdue < DuelReferee.DisconnectBufferSeconds) return;
        _secondsSinceReport = 0;
        if (isOwnTurn) adaptor.ReportTimeOut();
        else adaptor.StartDisconnectTimeout(clock.GetUtcNow().UtcDateTime.AddSeconds(-SecondsOverdue));
    }
}
