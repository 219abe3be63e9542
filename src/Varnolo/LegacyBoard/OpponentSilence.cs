using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Duels;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.LegacyBoard;

/// <summary>Ends an online game in which the opponent doesn't move any more, usually as the referee decides.</summary>
internal sealed class OpponentSilence(ICloud cloud, DuelTerms terms, BoardFlow flow)
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1);

    /// <summary>The match that was ended here because the referee hadn't decided in time.</summary>
    public string? AbandonedMatchId { get; private set; }

    /// <summary>Keeps reporting the opponent to the referee until the match ends or they move.</summary>
    /// <param name="isDisconnected">Whether this machine has lost its connection.</param>
    public async Task Report(Func<bool> isDisconnected)
    {
        var state = flow.State;
        var playerId = flow.LocalPlayer.Id;
        // The referee's time to decide only counts while this machine is connected.
        var waitingSince = GameClock.Instance.GetTimestamp();
        while (IsWaiting())
        {
            await RequestDecision(playerId);
            await Task.Delay(RetryPause, GameClock.Instance);
            var result = await FindResult();
            if (!IsWaiting()) return;
            if (result != null) Accept(result, playerId);
            else if (isDisconnected()) waitingSince = GameClock.Instance.GetTimestamp();
            else if (GameClock.Instance.GetElapsedTime(waitingSince) > RefereeClock.GetDecisionTimeout(terms)) Abandon(playerId);
        }

        bool IsWaiting() => flow.IsPlaying && flow.State == state;
    }

    /// <summary>Ends the game as the referee has decided: one of the players has been away for too long.</summary>
    private void Accept(DuelResult result, string playerId)
    {
        if (result.Winner == playerId) flow.Exchange.ReportOpponentLeft();
        else flow.Exchange.ReportDisconnected();
    }

    /// <summary>Ends the game without the referee, which hasn't decided in time.</summary>
    private void Abandon(string playerId)
    {
        AbandonedMatchId = terms.MatchId;
        flow.Exchange.ReportOpponentLeft();
        RefereeClock.LeaveUndecided(cloud, terms, playerId).LogCloudFailure("[OpponentSilence] Could not leave the undecided match");
    }

    /// <summary>Reports to the referee that the opponent has left. The referee then decides whether that's true.</summary>
    private async Task RequestDecision(string playerId)
    {
        var accusation = new DuelAction { Kind = DuelActionKind.Left, Player = terms.GetOpponent(playerId) };
        try
        {
            await cloud.Documents.Write([DuelDocument.CreateActionWrite(terms.MatchId, playerId, number: 0, accusation)]);
        }
        catch (CloudException)
        {
            // The caller tries again until the referee has decided.
        }
    }

    private async Task<DuelResult?> FindResult()
    {
        try
        {
            return DuelDocument.ReadResult(await cloud.Documents.Read(DuelDocument.GetPath(terms.MatchId)));
        }
        catch (Exception exception) when (exception is CloudException or FormatException)
        {
            return null;
        }
    }
}
