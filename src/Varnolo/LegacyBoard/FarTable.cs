using Varnolo.Core.Services;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Match.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.LegacyBoard;

/// <summary>Joins the older board to the referee, and through him to somebody on another machine.</summary>
internal sealed class FarTable(ICloud cloud, DuelTerms terms)
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1);

    public INetworkInterface<BoardMove> OpenLine() => new NetworkInterface<BoardMove>(cloud.Documents, BoardMove.TryParse) { RetryPause = RetryPause };

    /// <summary>What a player may use, as the referee knows it.</summary>
    public IHand Bring(Player player) =>
        new DuelHand(PowerupRule.FromTerms(player.Id == terms.Player1 ? terms.Boosts1 : terms.Boosts2), player.IsPlayerControlled ? new LoadoutHand(player.Controller.Profile) : null);

    /// <summary>Tells the referee that the opponent is silent, until he finds it long enough or the opponent moves after all.</summary>
    public async Task ReportSilence(BoardFlow board)
    {
        var (state, player) = (board.State, board.Players[0].Id);
        while (board.IsPlaying && board.State == state)
        {
            try
            {
                await cloud.Documents.Write([DuelDocument.Submit(terms.MatchId, player, 0, new() { Kind = DuelActionKind.Left, Player = terms.OtherOf(player) })]);
                return;
            }
            catch (CloudException)
            {
                await Task.Delay(RetryPause, GameClock.Instance);
            }
        }
    }
}
