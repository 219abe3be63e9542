using Varnolo.Match.Session;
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

    public string Id => Controller.Profile.PlayerId;

    /// <summary>He plays on this machine.</summary>
    public bool IsPlayerControlled => Controller is PlayerController;

    /// <summary>As the board's state counts sides.</summary>
    public int Side => board.SideOf(this);

    public int Score => board.CountStore(this);

    public IController SetAIController() => Controller = new AIController();

    public IController SetPvpOpponentController() => Controller = new PvpOpponentController();

    public PlayerGameResult GetResults() => new(Controller.Profile, 0, 0, Score, IsPlayerControlled ? board.Points.Total : 0, IsPlayerControlled ? board.Points.Rank : Rank.None) { RoundsWon = board.GetRoundScore(this) };
}

/// <summary>Whoever makes the moves of a side.</summary>
internal abstract class Controller : IController
{
    public Profile Profile { get; set; } = null!;
}

/// <summary>The player at this machine.</summary>
internal sealed class PlayerController : Controller;

/// <summary>Somebody whose moves come over the line.</summary>
internal sealed class PvpOpponentController : Controller;
