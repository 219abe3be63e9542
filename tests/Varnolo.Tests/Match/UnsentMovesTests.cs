using Varnolo.Match.Duels;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Tests.Match;

public sealed class UnsentMovesTests
{
    /// <summary>Moves that were rejected are never sent again, so a winning one would be lost.</summary>
    [Fact]
    public async Task Moves_are_not_rejected_if_the_player_is_not_signed_in_yet()
    {
        using var cloud = new EmbeddedCloud(null, null);
        var moves = new UnsentMoves("match", 0, [new() { Kind = DuelActionKind.Sow, Player = "player" }]);
        var exception = await Assert.ThrowsAsync<CloudException>(() => new PlayerMatches(cloud, "player").Send(moves));
        Assert.Equal(CloudError.Unauthenticated, exception.Code);
    }
}
