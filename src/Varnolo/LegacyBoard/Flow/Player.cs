using Varnolo.Core.Timing;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>One of the two players: their controller, powerups and results.</summary>
/// <param name="seat">0 for the local player and 1 for the opponent. Online, the local player's <see cref="Side"/> can be 1.</param>
internal sealed class Player(BoardFlow flow, int seat) : IPlayer
{
    IController IPlayer.Controller => Controller;

    public Controller Controller { get; private set; } = seat == 0 ? new PlayerController() : new AIController();

    /// <summary>The player's powerups, or null if there are none in this game.</summary>
    public IPowerupStock? Stock { get; set; }

    /// <summary>Rates how well the player has played: by points, unless the game sets another ranker.</summary>
    public Ranker Ranker { get; set; } = new PointRanker(flow.Points);

    public string Id => Controller.Profile.PlayerId;

    /// <summary>Whether this is the local player.</summary>
    public bool IsPlayerControlled => Controller is PlayerController;

    /// <summary>The index of the player's side in the board's state.</summary>
    public int Side => flow.SideOf(this);

    public int Score => flow.CountStore(this);

    /// <summary>Returns the stones in the player's pits, in sowing order.</summary>
    public int[] CountPits() => flow.State.ToCounts()[BoardRing.FirstPitOf(Side)..BoardRing.StoreOf(Side)];

    /// <summary>
    /// Called when a turn of either player begins. In games that rate the quality of play, compares this player's last turn
    /// with the best possible one.
    /// </summary>
    public void RateTurns(Player activePlayer)
    {
        if (Ranker is not MindRanker ranker || Controller is not PlayerController controller) return;
        var isOwnTurnBeginning = activePlayer == this;
        if (isOwnTurnBeginning) controller.ComputeMindBoards(flow.CreateMindBoard(this, usePowerups: false));
        else controller.RateTurn(Score, ranker).LogFailure("[BoardFlow] Could not rate a turn");
    }

    public IController SetAIController() => Controller = new AIController();

    public IController SetPvpOpponentController() => Controller = new PvpOpponentController();

    /// <summary>Returns the player's results. Moves and powerups aren't counted on this board, and only the local player is ranked.</summary>
    public PlayerGameResult GetResults() => new(
        Controller.Profile,
        MovesMade: 0,
        PowerupsUsed: 0,
        Score,
        RankValue: IsPlayerControlled ? Ranker.GetRankValue() : 0,
        Rank: IsPlayerControlled ? Ranker.GetRank() : Rank.None)
    {
        RoundsWon = flow.Standings.GetRoundsWon(this),
    };
}

/// <summary>Controls one side: the local player, a bot or a remote opponent.</summary>
internal abstract class Controller : IController
{
    public Profile Profile { get; set; } = null!;
}

/// <summary>The local player. In games that rate the quality of play, each of their turns is compared with all possible ones.</summary>
internal sealed class PlayerController : Controller
{
    private readonly Mind _scoreRankerMind = new(searchDepth: 1, new(Win: 100, FreeMove: 3, CaptureMove: 3, StoreValue: 8));
    private Task<List<MindBoard>>? _bestMindBoards;

    /// <summary>Starts searching for the best turns, with which <see cref="RateTurn"/> compares the player's own.</summary>
    /// <param name="root">The board at the start of the player's turn, without powerups.</param>
    public void ComputeMindBoards(MindBoard root) => _bestMindBoards = _scoreRankerMind.GetBestMindBoards(root);

    /// <summary>Rates the player's last turn.</summary>
    /// <param name="store">The number of stones now in the player's store.</param>
    public async Task RateTurn(int store, MindRanker ranker)
    {
        if (_bestMindBoards is not { } search) return;
        _bestMindBoards = null;
        var rating = MindRanker.RateScore(store, await search);
        if (rating != 0) ranker.AddMoveScore(rating);
        Log.Info($"Your score is rated {rating}");
    }
}

/// <summary>An opponent whose moves arrive over the network.</summary>
internal sealed class PvpOpponentController : Controller;
