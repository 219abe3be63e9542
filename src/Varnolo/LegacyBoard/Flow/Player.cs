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

internal sealed class PlayerController : Controller;

/// <summary>An opponent whose moves arrive over the network.</summary>
internal sealed class PvpOpponentController : Controller;
