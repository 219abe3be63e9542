using Varnolo.Economy.Offers;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Match.KeepPlaying;

namespace Varnolo.LegacyBoard;

/// <summary>Puts the older board before the service that sells a way to go on.</summary>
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
        // An offer without a target leaves the one that there is.
        var newTarget = offer.NewVictoryAmount > 0 ? offer.NewVictoryAmount : Target;
        return (KeepPlayingMoveHandler.RaiseTarget(OpponentScore, Target, newTarget), _added.Sum());
    }

    /// <summary>Whatever comes is put into the player's hand.</summary>
    public bool HasPlaceFor(Powerup boost) => true;

    public void Answer(KeepPlayingOffer offer, bool goesOn)
    {
        var board = _board;
        _board = null;
        stats.OnEndGameDecided(isBought: goesOn);
        if (goesOn && offer.Boost != null) (board?.Players[0].Hand as LoadoutHand)?.Add(offer.Boost);
        board?.GoOn(goesOn ? _added : null, offer.NewTarget);
    }

    /// <summary>Chance decides, but both sides get something to sow: the first stones are the player's, the next ones the opponent's.</summary>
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

    /// <summary>The stones are laid out for the player's own side first, wherever it lies.</summary>
    private int Turn(int slot) => (slot + _board!.Players[0].Side * BoardState.Side) % BoardState.SlotCount;
}
