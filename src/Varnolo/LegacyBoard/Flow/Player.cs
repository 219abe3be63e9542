using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>One side of the board: who sits there, and what is counted of his play.</summary>
internal sealed class Player(BoardFlow board, int seat) : IPlayer
{
    IController IPlayer.Controller => Controller;

    public Controller Controller { get; private set; } = seat == 0 ? new PlayerController() : new AIController();

    /// <summary>What he brings; without one he has no powerups.</summary>
    public IHand? Hand { get; set; }

    /// <summary>By points, unless a game asks for something else.</summary>
    public Ranker Ranker { get; set; } = new PointRanker(board.Points);

    public string Id => Controller.Profile.PlayerId;

    /// <summary>He plays on this machine.</summary>
    public bool IsPlayerControlled => Controller is PlayerController;

    /// <summary>As the board's state counts sides.</summary>
    public int Side => board.SideOf(this);

    public int Score => board.CountStore(this);

    /// <summary>The stones in his pits, in the order in which he sows.</summary>
    public int[] CountPits() => board.State.ToCounts().AsSpan(Side * BoardState.Side, BoardState.Pits).ToArray();

    public IController SetAIController() => Controller = new AIController();

    public IController SetPvpOpponentController() => Controller = new PvpOpponentController();

    public PlayerGameResult GetResults() => new(
        Controller.Profile, 0, 0, Score, IsPlayerControlled ? Ranker.GetRankValue() : 0, IsPlayerControlled ? Ranker.GetRank() : Rank.None)
    {
        RoundsWon = board.Standings.GetRoundScore(this),
    };
}

/// <summary>Whoever makes the moves of a side.</summary>
internal abstract class Controller : IController
{
    public Profile Profile { get; set; } = null!;
}

/// <summary>The player at this machine. Where his rank depends on it, each of his turns is compared with all that he could have played.</summary>
internal sealed class PlayerController : Controller
{
    private readonly Mind _scoreRankerMind = new(searchDepth: 1, new(Win: 100, FreeMove: 3, CaptureMove: 3, StoreValue: 8));
    private Task<List<MindBoard>>? _bestMindBoards;

    /// <param name="root">The board at the start of his turn, without powerups.</param>
    public void ComputeMindBoards(MindBoard root) => _bestMindBoards = _scoreRankerMind.GetBestMindBoards(root);

    /// <summary>The turn has passed.</summary>
    /// <param name="store">What his store holds now.</param>
    public async Task RateTurn(int store, MindRanker ranker)
    {
        if (_bestMindBoards is not { } search) return;
        _bestMindBoards = null;
        var rating = MindRanker.RateScore(store, await search);
        if (rating != 0) ranker.AddMoveScore(rating);
        Log.Info($"Your score is rated {rating}");
    }
}

/// <summary>Somebody whose moves come over the line.</summary>
internal sealed class PvpOpponentController : Controller;
