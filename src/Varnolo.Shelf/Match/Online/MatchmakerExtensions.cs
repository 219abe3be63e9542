using Varnolo.Match.Older;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>The match that the cloud has created for a waiting player, and its opponent.</summary>
internal readonly record struct MatchInstance(string? LocalPlayerId, string? OpponentPlayerId, string? MatchId, bool IsBotMatch = false);

/// <summary>Members of <see cref="Matchmaker"/> that the game doesn't use.</summary>
internal static class MatchmakerExtensions
{
    extension(Matchmaker)
    {
        /// <summary>Reads the whole invitation to a match. The game itself only needs <see cref="Invitations.ReadMatchId"/>.</summary>
        public static bool TryReadMatchInstanceFromDocument(CloudDocument document, out MatchInstance match)
        {
            const string OpponentField = $"{FirestoreConstants.PlayerActiveMatchDocumentName}.{FirestoreConstants.MatchDocumentOpponentIdFieldName}";
            match = default;
            if (Invitations.ReadMatchId(document) is not { } matchId) return false;
            document.TryGet<string>(OpponentField, out var opponentId);
            match = new(LocalPlayerId: null, opponentId, matchId);
            return true;
        }

        /// <inheritdoc cref="Matchmaker.FindStranger"/>
        public static Task<MatchConfig> FindMatch(IDocumentStore store, MatchSeeker seeker, CancellationToken cancellation) =>
            Matchmaker.FindStranger(store, seeker, cancellation);

        /// <inheritdoc cref="Matchmaker.WaitForFriend"/>
        public static Task<MatchConfig> CreatePwFMatch(IDocumentStore store, string playerId, CancellationToken cancellation) =>
            Matchmaker.WaitForFriend(store, playerId, cancellation);

        /// <inheritdoc cref="Matchmaker.JoinFriend"/>
        public static Task<MatchConfig> JoinPwFMatch(
            IDocumentStore store, MatchSeeker seeker, string roomId, Action<string?>? onAnswer, CancellationToken cancellation) =>
            Matchmaker.JoinFriend(store, seeker, roomId, onAnswer, cancellation);
    }
}
