using Varnolo.Economy.Offers;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Match.KeepPlaying;

namespace Varnolo.LegacyBoard;

/// <summary>Connects the older board to the service that sells continuations.</summary>
internal sealed class LastChance(IKeepPlayingService service, GameStatManager stats) : ILastChance, IKeepPlayingBoard
{
    private const int StonesForASide = 6;

    private BoardFlow? _board;
    private int[] _added = [];

    public int Attempt => _board!.Continues;
    public int Target => _board!.Standings.Target;
    public int PlayerScore => _board!.Players[0].Score;
    public int OpponentScore => _board!.Players[1].Score;
    public int Round => _board!.Standings.Round + 1;
    public int Rounds => _board!.Terms!.Rounds;
    public bool LosesMatch => _board!.Standings.IsGameOverIfIncremented(_board.Players[1]);

    public bool HasOffer(BoardFlow board) => service.HasOffer(board.Continues, board.Players[1].Score - board.Players[0].Score);

    public bool Ask(BoardFlow board)
    {
        _board = board;
        if (!service.Ask(this)) return false;
        stats.OnEndGameDisplayed();
        return true;
    }

    public void Withdraw()
    {
        if (_board == null) return;
        _board = null;
        service.Withdraw(this);
    }

    public (int NewTarget, int Stones) Prepare(PopulatedOfferData offer)
    {
        var board = _board!.State.ToCounts();
        var added = BoardStateBuilder.GetAddedSlotCounts(
            [.. Enumerable.Range(0, board.Length).Select(Turn).Select(slot => board[slot])], new CustomBoardLayout(Deal(offer.StonesToAdd)));
        _added = [.. Enumerable.Range(0, board.Length).Select(Turn).Select(slot => added[slot])];
        // An offer without a target keeps the current one.
        var newTarget = offer.NewVictoryAmount > 0 ? offer.NewVictoryAmount : Target;
        return (KeepPlayingMoveHandler.RaiseTarget(OpponentScore, Target, newTarget), _added.Sum());
    }

    /// <summary>Always true, because a boost from an offer is added to the player's powerups.</summary>
    public bool HasPlaceFor(Powerup boost) => true;

    public void Answer(KeepPlayingOffer offer, bool goesOn)
    {
        var board = _board;
        _board = null;
        stats.OnEndGameDecided(isBought: goesOn);
        if (goesOn && offer.Boost != null) (board?.Players[0].Stock as LoadoutPowerups)?.Add(offer.Boost);
        board?.GoOn(goesOn ? _added : null, offer.NewTarget);
    }

    /// <summary>
    /// Distributes stones at random, but so that both sides have something to sow: the first stones go to the player,
    /// the next ones to the opponent.
    /// </summary>
    private static int[] Deal(int stones)
    {
        var counts = new int[BoardState.SlotCount];
        for (var i = 0; i < stones; i++)
        {
            var side = i / StonesForASide;
            counts[(side < 2 ? side : Random.Range(0, 2)) * BoardState.Side + Random.Range(0, BoardState.Pits)]++;
        }
        return counts;
    }

    /// <summary>Converts a slot numbered from the player's own side into the board's numbering, and back.</summary>
    private int Turn(int slot) => (slot + _board!.Players[0].Side * BoardState.Side) % BoardState.SlotCount;
}
