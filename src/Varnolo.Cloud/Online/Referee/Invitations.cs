using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>The documents that tell each player's game which match it has. The game deletes its invitation when it has finished with the match.</summary>
internal static class Invitations
{
    private const string StartingPlayer = "startingPlayerId", Board = "slotDesign", CreatedAt = "createdAt";

    public static void Send(CloudSession session, string player, DuelTerms terms) =>
        new DocumentTable(session).Write(DocumentWrite.Set(GetPath(player), new Dictionary<string, object?>
        {
            [FirestoreConstants.PlayerActiveMatchDocumentName] = new Dictionary<string, object?>
            {
                [FirestoreConstants.MatchDocumentIdFieldName] = terms.MatchId,
                [FirestoreConstants.MatchDocumentOpponentIdFieldName] = terms.GetOpponent(player),
                [StartingPlayer] = terms.StartingPlayer,
                [Board] = player == terms.Player1 ? terms.Board : Seat.Rotate(terms.Board),
                [CreatedAt] = ServerTime.Now,
            },
        }));

    public static void Delete(CloudSession session, string player) => new DocumentTable(session).Write(DocumentWrite.Delete(GetPath(player)));

    /// <summary>Whether the player's game still has an invitation to this match.</summary>
    public static bool Exists(CloudSession session, string player, string matchId) => FindMatch(session, player) == matchId;

    /// <summary>Returns the id of the match to which the player is invited, or null if there is none.</summary>
    public static string? FindMatch(CloudSession session, string player) => ReadMatchId(new DocumentTable(session).Read(GetPath(player)));

    /// <summary>Returns the id of the match in an invitation, or null if the document doesn't exist or the match is over.</summary>
    public static string? ReadMatchId(CloudDocument invitation)
    {
        const string Match = FirestoreConstants.PlayerActiveMatchDocumentName;
        var hasOpponent = invitation.TryGet<string>($"{Match}.{FirestoreConstants.MatchDocumentOpponentIdFieldName}", out _);
        if (!hasOpponent) return null;
        return invitation.TryGet<string>($"{Match}.{FirestoreConstants.MatchDocumentIdFieldName}", out var matchId) ? matchId : null;
    }

    public static CloudPath GetPath(string player) => CloudPath.Of(FirestoreConstants.PlayerMatchesCollectionName, player);
}
