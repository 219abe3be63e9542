using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Rates the local player's turns for a <see cref="MindRanker"/>, which becomes the player's ranker.</summary>
internal sealed class TurnRating
{
    private readonly BoardFlow _flow;
    private readonly MindRanker _ranker = new();
    private Task<List<MindBoard>>? _bestMindBoards;

    public TurnRating(BoardFlow flow)
    {
        _flow = flow;
        flow.LocalPlayer.Ranker = _ranker;
    }

    /// <summary>Call this when a new turn of either player begins. Extra moves don't count as new turns.</summary>
    public async Task BeginTurn(Player activePlayer)
    {
        var player = _flow.LocalPlayer;
        if (activePlayer == player)
        {
            var board = _flow.CreateMindBoard(player, usePowerups: false);
            _bestMindBoards = ((PlayerController)player.Controller).ComputeMindBoards(board);
            return;
        }
        if (_bestMindBoards is not { } search) return;
        _bestMindBoards = null;
        var store = player.Score;
        var rating = MindRanker.RateScore(store, await search);
        if (rating != 0) _ranker.AddMoveScore(rating);
        Log.Info($"Your score is rated {rating}");
    }
}

internal static class PlayerControllerExtensions
{
    private static readonly MindWeights Weights = new(Win: 100, FreeMove: 3, CaptureMove: 3, StoreValue: 8);

    /// <summary>Searches for the best results of the player's turn, with which their own can be compared.</summary>
    /// <param name="root">The board at the start of the turn, without powerups.</param>
    public static Task<List<MindBoard>> ComputeMindBoards(this PlayerController controller, MindBoard root) =>
        new Mind(searchDepth: 1, Weights).GetBestMindBoards(root);
}
