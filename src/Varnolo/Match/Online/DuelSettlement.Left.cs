using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>Settles what an earlier run of the game has left, and what the cloud could not be told while it was away.</summary>
public sealed partial class DuelSettlement
{
    /// <summary>The duel that an earlier run of the game has left, or that the cloud has not yet told the end of.</summary>
    private string _left = "";

    /// <summary>The duel whose last moves have been sent late.</summary>
    private string? _sent;

    /// <summary>Ends when the matches are settled that an earlier run of the game has left, or the cloud does not tell how they ended.</summary>
    public Task LeftMatches { get; private set; } = Task.CompletedTask;

    /// <summary>Where the game starts without the cloud, the other one may still sit at the board, and his clock runs again once it is back.</summary>
    private async Task SettleOnceBack()
    {
        await LeftMatches;
        var left = _left;
        while (left != "" && left == _left && left == Player.HeldDuelId && !_hasEnded)
        {
            await Task.Delay(Pause, _clock);
            if (_hasEnded || await Cloud.Check() != CloudStatus.Available) continue;
            try
            {
                await SendRest(left);
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                continue;
            }
            // A level that was begun meanwhile has set a life of its own aside.
            while (GameModeManager.IsInGame) await Task.Delay(Pause, _clock);
            await SettleLate();
            return;
        }
    }

    /// <summary>Settles what could not be while the cloud was away.</summary>
    private async Task SettleLate()
    {
        if (await BotDuels.BookLate() is var (_, total)) Player.SetTrophies(total);
        if (_left != "" && _left == Player.HeldDuelId && LeftMatches.IsCompleted) await (LeftMatches = SettleLeftMatches(hasJustStarted: false));
    }

    private async Task SettleLeftMatches(bool hasJustStarted)
    {
        var held = Player.HeldDuelId;
        var last = PvPManager.LastMatchHere;
        try
        {
            // Later, what the cloud has noted for the player may be his next match.
            var noted = hasJustStarted && Matchmaker.TryReadMatchInstanceFromDocument(await Cloud.Documents.Read(Matchmaker.PointerOf(PlayerId)), out var left)
                ? left.MatchId ?? ""
                : "";
            foreach (var match in ((string[])[noted, held]).Distinct().Where(static match => match != ""))
            {
                if (hasJustStarted && match != last && match != Player.UnsentMoves?.MatchId && await GoesOn(match))
                {
                    Stakes.KeepReserved(match);
                    continue;
                }
                if (match != Player.LastDuelId) await SettleLeft(match);
                if (Player.UnsentMoves?.MatchId == match) Player.UnsentMoves = null;
                await ForgetMatch(match);
            }
            _left = "";
            if (hasJustStarted && last != "") await DeclineRematch(last);
        }
        catch (Exception exception) when (exception is CloudException or FormatException)
        {
            Log.Warning($"[DuelSettlement] Nothing is known of an earlier match: {exception.Message}");
        }
    }

    /// <summary>Whether both are at the match, which the player then plays at another machine if he has not come to it here.</summary>
    private async Task<bool> GoesOn(string matchId) =>
        await ReadMatch(Cloud, matchId) is { Exists: true } match && DuelDocument.ReadResult(match) == null && DuelDocument.FindAbsent(match).Length == 0;

    /// <summary>Where the game has crashed in a match with a friend, or after it, he may still ask for another one.</summary>
    private async Task DeclineRematch(string matchId)
    {
        var match = await ReadMatch(Cloud, matchId);
        if (!match.Exists || !DuelDocument.IsFriendMatch(match) || DuelDocument.IsForgotten(match)) return;
        var terms = DuelDocument.ReadTerms(match);
        if (DuelDocument.ReadAnswer(match, terms, PlayerId) != false) await Cloud.Documents.Write([DuelDocument.Answer(terms, PlayerId, wantsRematch: false)]);
    }

    private async Task SettleLeft(string matchId)
    {
        await SendRest(matchId);
        var match = await ReadMatch(Cloud, matchId);
        if (!match.Exists)
        {
            ReturnBoosts(matchId);
            if (matchId != Player.HeldDuelId || matchId == _unsure) return;
            if (Player.HeldDuelMeetsPerson)
            {
                // They have met in another cloud, or this one has lost their match.
                Stakes.ReleaseLate(matchId);
                return;
            }
            // A bot was left alone, and nobody else knows of it. The duel may have been over already.
            var duel = Player.UnbookedDuels.Find(ended => ended.MatchId == matchId) ?? new(matchId, IsWon: false, Player.Trophies);
            var (change, total) = await BotDuels.Book(duel) ?? (0, Math.Max(0, Player.Trophies + Stakes.Foresee(duel.IsWon, duel.OpponentTrophies)));
            Stakes.SettleLate(matchId, duel.IsWon, change, total);
            return;
        }
        if (DuelDocument.ReadResult(match) is null) match = await LeaveSeat(Cloud, match);
        if (matchId == _unsure || DuelDocument.ReadResult(match) is not { } result) return;
        if (result.IsVoid) ReturnBoosts(matchId);
        if (DuelDocument.IsFriendMatch(match)) return;
        if (result.IsVoid)
        {
            Stakes.ReleaseLate(matchId);
            return;
        }
        var booked = result.Of(PlayerId);
        Stakes.SettleLate(matchId, result.Winner == PlayerId, booked.Change, booked.Total);
    }

    /// <summary>Whoever comes back finds his seat taken: the match goes to the other one, if he has ever come.</summary>
    private async Task<CloudDocument> LeaveSeat(ICloud cloud, CloudDocument match)
    {
        if (!await Matchmaker.TryVoidMatch(cloud.Functions, PlayerId, match.Id, isLeaving: true))
            await cloud.Documents.Write([DuelDocument.Announce(DuelDocument.ReadTerms(match), PlayerId, isPresent: false)]);
        return await cloud.Documents.Read(match.Path);
    }

    /// <summary>What a cloud does not show him is none of his matches: it may have another one's id from somewhere else.</summary>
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

    /// <summary>The last moves may have won the match. The referee knows what he has, and whether they come too late.</summary>
    private async Task SendRest(string matchId)
    {
        if (Player.UnsentMoves is not { } rest || rest.MatchId != matchId || matchId == _sent) return;
        await Send(Cloud, rest);
        _sent = matchId;
    }

    private async Task Send(ICloud cloud, UnsentMoves rest)
    {
        try
        {
            DocumentWrite[] moves =
            [
                .. rest.Moves.Select((move, i) => DuelDocument.Submit(rest.MatchId, PlayerId, rest.Number + i, move)),
                .. rest.OlderMoves.Select(move => DuelDocument.Submit(rest.MatchId, PlayerId, move.Hash, move.Text)),
            ];
            foreach (var move in moves) await cloud.Documents.Write([move]);
        }
        catch (CloudException exception) when (exception.Code != CloudError.Unavailable)
        {
            Log.Info($"[DuelSettlement] Refused: the last moves of {rest.MatchId}: {exception.Message}");
        }
    }
}
