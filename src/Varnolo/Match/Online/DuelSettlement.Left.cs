using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Settles matches that an earlier run of the game left unfinished, and reports what the cloud missed while it was unavailable.
/// </summary>
public sealed partial class DuelSettlement
{
    /// <summary>The duel that an earlier run of the game left unfinished, or whose result the cloud has not announced yet.</summary>
    private string _unsettledMatchId = "";

    /// <summary>The duel whose remaining moves have already been sent. They aren't sent again.</summary>
    private string? _sentMatchId;

    /// <summary>
    /// Completes when the matches left by an earlier run of the game are settled, or when the cloud can't say how they ended.
    /// </summary>
    public Task LeftMatchesSettled { get; private set; } = Task.CompletedTask;

    /// <summary>
    /// Settles an unfinished duel as soon as the cloud is back, if the cloud was unavailable when the game
    /// started. The opponent may still be at the board, and their clock resumes at that moment.
    /// </summary>
    private async Task SettleWhenCloudReturns()
    {
        await LeftMatchesSettled;
        var matchId = _unsettledMatchId;
        while (matchId != "" && matchId == _unsettledMatchId && matchId == Player.HeldDuelId && !_isDisposed)
        {
            await Task.Delay(Pause, _clock);
            if (_isDisposed || await Cloud.Check() != CloudStatus.Available) continue;
            try
            {
                await SendUnsentMoves(matchId);
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                continue;
            }
            // A level that was started in the meantime has reserved its own life, so wait for it to end.
            while (GameModeManager.IsInGame) await Task.Delay(Pause, _clock);
            await SettleLate();
            return;
        }
    }

    /// <summary>Settles the duels that could not be settled while the cloud was unavailable.</summary>
    private async Task SettleLate()
    {
        if (await BotDuels.ReportPending() is var (_, total)) Player.SetTrophies(total);
        if (_unsettledMatchId != "" && _unsettledMatchId == Player.HeldDuelId && LeftMatchesSettled.IsCompleted)
            await (LeftMatchesSettled = SettleLeftMatches(hasJustStarted: false));
    }

    private async Task SettleLeftMatches(bool hasJustStarted)
    {
        var heldMatchId = Player.HeldDuelId;
        var lastMatchId = PvPManager.LastMatchHere;
        try
        {
            // Only look up the match that the cloud has recorded for the player at start-up. Later, it may be the player's next one.
            var notedMatchId = hasJustStarted
                    && Matchmaker.TryReadMatchInstanceFromDocument(await Cloud.Documents.Read(Matchmaker.PointerOf(PlayerId)), out var current)
                ? current.MatchId ?? ""
                : "";
            foreach (var matchId in ((string[])[notedMatchId, heldMatchId]).Distinct().Where(static id => id != ""))
            {
                if (hasJustStarted && matchId != lastMatchId && matchId != Player.UnsentMoves?.MatchId && await IsInProgress(matchId))
                {
                    Stakes.KeepReserved(matchId);
                    continue;
                }
                if (matchId != Player.LastDuelId) await SettleLeftMatch(matchId);
                if (Player.UnsentMoves?.MatchId == matchId) Player.UnsentMoves = null;
                await ForgetMatch(matchId);
            }
            _unsettledMatchId = "";
            if (hasJustStarted && lastMatchId != "") await DeclineRematch(lastMatchId);
        }
        catch (Exception exception) when (exception is CloudException or FormatException)
        {
            Log.Warning($"[DuelSettlement] Could not check for an unfinished match: {exception.Message}");
        }
    }

    /// <summary>
    /// Whether the match is still running with both players. If this player didn't join it on this machine, they are playing it on another one.
    /// </summary>
    private async Task<bool> IsInProgress(string matchId) =>
        await ReadMatch(Cloud, matchId) is { Exists: true } match && DuelDocument.ReadResult(match) == null && DuelDocument.FindAbsent(match).Length == 0;

    /// <summary>Declines a rematch if the game crashed during or after a match with a friend, who may still be asking for one.</summary>
    private async Task DeclineRematch(string matchId)
    {
        var match = await ReadMatch(Cloud, matchId);
        if (!match.Exists || !DuelDocument.IsFriendMatch(match) || DuelDocument.HasOnlyResult(match)) return;
        var terms = DuelDocument.ReadTerms(match);
        if (DuelDocument.ReadAnswer(match, terms, PlayerId) != false) await Cloud.Documents.Write([DuelDocument.Answer(terms, PlayerId, wantsRematch: false)]);
    }

    private async Task SettleLeftMatch(string matchId)
    {
        await SendUnsentMoves(matchId);
        var match = await ReadMatch(Cloud, matchId);
        if (!match.Exists)
        {
            ReturnBoosts(matchId);
            if (matchId != Player.HeldDuelId || matchId == _unconfirmedMatchId) return;
            if (Player.HeldDuelMeetsPerson)
            {
                // The players met on another cloud, or this one has lost their match.
                Stakes.ReleaseLate(matchId);
                return;
            }
            // The player left a duel against a bot, which the cloud doesn't know about. The duel may already have been over.
            var duel = Player.UnbookedDuels.Find(ended => ended.MatchId == matchId) ?? new(matchId, IsWon: false, Player.Trophies);
            var (change, total) = await BotDuels.Report(duel)
                ?? (0, Math.Max(0, Player.Trophies + Stakes.PredictTrophyChange(duel.IsWon, duel.OpponentTrophies)));
            Stakes.SettleLate(matchId, duel.IsWon, change, total);
            return;
        }
        if (DuelDocument.ReadResult(match) is null) match = await LeaveOpenMatch(Cloud, match);
        if (matchId == _unconfirmedMatchId || DuelDocument.ReadResult(match) is not { } result) return;
        if (result.IsVoid) ReturnBoosts(matchId);
        if (DuelDocument.IsFriendMatch(match)) return;
        if (result.IsVoid)
        {
            Stakes.ReleaseLate(matchId);
            return;
        }
        var trophies = result.Of(PlayerId);
        // A cloud restored from a backup may still list a duel that was paid out long ago.
        if (matchId == Player.HeldDuelId || matchId == Player.UnsentMoves?.MatchId)
            Stakes.SettleLate(matchId, result.Winner == PlayerId, trophies.Change, trophies.Total);
        else Player.SetTrophies(trophies.Total);
    }

    /// <summary>Leaves a match that is still open. The opponent wins it if they ever joined; otherwise it is void.</summary>
    private async Task<CloudDocument> LeaveOpenMatch(ICloud cloud, CloudDocument match)
    {
        if (!await Matchmaker.TryVoidMatch(cloud.Functions, PlayerId, match.Id, isLeaving: true))
            await cloud.Documents.Write([DuelDocument.Announce(DuelDocument.ReadTerms(match), PlayerId, isPresent: false)]);
        return await cloud.Documents.Read(match.Path);
    }

    /// <summary>
    /// Reads a match. If the cloud denies access, the ID belongs to a match on another cloud, so it counts as missing.
    /// </summary>
    private static async Task<CloudDocument> ReadMatch(ICloud cloud, string matchId)
    {
        try
        {
            return await cloud.Documents.Read(DuelDocument.Of(matchId));
        }
        catch (CloudException exception) when (exception.Code is CloudError.PermissionDenied or CloudError.InvalidArgument)
        {
            return new(CloudPath.Root, null, 0);
        }
    }

    /// <summary>
    /// Sends the last moves, which may have won the match. The referee knows which ones it already has and whether they are too late.
    /// </summary>
    private async Task SendUnsentMoves(string matchId)
    {
        if (Player.UnsentMoves is not { } unsentMoves || unsentMoves.MatchId != matchId || matchId == _sentMatchId) return;
        await Send(Cloud, unsentMoves);
        _sentMatchId = matchId;
    }

    private async Task Send(ICloud cloud, UnsentMoves unsentMoves)
    {
        try
        {
            DocumentWrite[] moves =
            [
                .. unsentMoves.Moves.Select((move, i) => DuelDocument.Submit(unsentMoves.MatchId, PlayerId, unsentMoves.Number + i, move)),
                .. unsentMoves.OlderMoves.Select(move => DuelDocument.Submit(unsentMoves.MatchId, PlayerId, move.Hash, move.Text)),
            ];
            foreach (var move in moves) await cloud.Documents.Write([move]);
        }
        catch (CloudException exception) when (exception.Code != CloudError.Unavailable)
        {
            Log.Info($"[DuelSettlement] The last moves of {unsentMoves.MatchId} were rejected: {exception.Message}");
        }
    }
}
