using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>The player's matches in one cloud: the current one, or one that they used before.</summary>
internal sealed class PlayerMatches(ICloud cloud, string playerId)
{
    /// <summary>Returns the ID of the match that the cloud has recorded as the player's current one, or null.</summary>
    public async Task<string?> FindCurrent() => Invitations.ReadMatchId(await cloud.Documents.Read(Invitations.GetPath(playerId)));

    /// <summary>Whether the match is still running with both players.</summary>
    public async Task<bool> IsInProgress(string matchId) =>
        await Read(matchId) is { Exists: true } match && DuelDocument.ReadResult(match) == null && DuelDocument.FindAbsent(match).Length == 0;

    /// <summary>
    /// Sends the player's last moves, which may have won the match. The referee knows which ones it already has and whether they are too late.
    /// </summary>
    /// <exception cref="CloudException">The cloud is unavailable, or the player isn't signed in yet. Send the moves again later.</exception>
    public async Task Send(UnsentMoves unsentMoves)
    {
        try
        {
            DocumentWrite[] moves =
            [
                .. unsentMoves.Moves.Select((move, i) => DuelDocument.CreateActionWrite(unsentMoves.MatchId, playerId, unsentMoves.Number + i, move)),
                .. unsentMoves.OlderMoves.Select(move => DuelDocument.CreateActionWrite(unsentMoves.MatchId, playerId, move.Hash, move.Text)),
            ];
            foreach (var move in moves) await cloud.Documents.Write([move]);
        }
        catch (CloudException exception) when (exception.Code is not (CloudError.Unavailable or CloudError.Unauthenticated))
        {
            Log.Info($"[PlayerMatches] The last moves of {unsentMoves.MatchId} were rejected: {exception.Message}");
        }
    }

    /// <summary>Leaves the match if it is still open. The opponent wins it if they ever joined; otherwise it is void.</summary>
    /// <returns>The match after that. It doesn't exist if the players met on another cloud.</returns>
    public async Task<CloudDocument> LeaveIfOpen(string matchId)
    {
        var match = await Read(matchId);
        if (DuelDocument.ReadResult(match) != null) return match;
        if (!await Matchmaker.TryVoidMatch(cloud.Functions, playerId, matchId, VoidReason.Leaving))
            await cloud.Documents.Write([DuelDocument.CreatePresenceWrite(DuelDocument.ReadTerms(match), playerId, isPresent: false)]);
        return await cloud.Documents.Read(match.Path);
    }

    /// <summary>Declines a rematch if the match was played with a friend, who may still be asking for one.</summary>
    public async Task DeclineRematch(string matchId)
    {
        var match = await Read(matchId);
        if (!match.Exists || !DuelDocument.IsFriendMatch(match) || DuelDocument.HasOnlyResult(match)) return;
        var terms = DuelDocument.ReadTerms(match);
        if (DuelDocument.ReadAnswer(match, terms, playerId) == false) return;
        await cloud.Documents.Write([DuelDocument.CreateAnswerWrite(terms, playerId, wantsRematch: false)]);
    }

    /// <summary>Removes the record that this is the player's current match. They may be in another one by now, which stays recorded.</summary>
    public Task Forget(string matchId) => cloud.Documents.RunTransaction(async transaction =>
    {
        var invitation = Invitations.GetPath(playerId);
        var isForMatch = Invitations.ReadMatchId(await transaction.Read(invitation)) == matchId;
        if (isForMatch) transaction.Write(DocumentWrite.Delete(invitation));
        return isForMatch;
    });

    /// <summary>Reads a match. If the cloud denies access, the ID belongs to a match on another cloud, so it counts as missing.</summary>
    private async Task<CloudDocument> Read(string matchId)
    {
        try
        {
            return await cloud.Documents.Read(DuelDocument.GetPath(matchId));
        }
        catch (CloudException exception) when (exception.Code is CloudError.PermissionDenied or CloudError.InvalidArgument)
        {
            return CloudDocument.Missing(CloudPath.Root);
        }
    }
}
