using Varnolo.Economy.Offers;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Match.KeepPlaying;

namespace Varnolo.LegacyBoard;

/// <summary>Connects the older board to the service that lets players continue when they're about to lose.</summary>
internal sealed class LastChance(IKeepPlayingService service, GameStatManager stats) : ILastChance, IKeepPlayingBoard
{
    private const int StonesPerSide = 6;

    private BoardFlow? _flow;
    private int[] _addedStones = [];

    public int Attempt => _flow!.Continues;
    public int Target => _flow!.Standings.Target;
    public int PlayerScore => _flow!.LocalPlayer.Score;
    public int OpponentScore => _flow!.Opponent.Score;
    public int Round => _flow!.Standings.Round + 1;
    public int Rounds => _flow!.Terms!.Rounds;
    public bool LosesMatch => _flow!.Standings.IsGameOverIfIncremented(_flow.Opponent);

    public bool HasOffer(BoardFlow flow) => service.HasOffer(flow.Continues, flow.Opponent.Score - flow.LocalPlayer.Score);

    public bool Ask(BoardFlow flow)
    {
        _flow = flow;
        if (!service.Ask(this)) return false;
        stats.OnEndGameDisplayed();
        return true;
    }

    public void Withdraw()
    {
        if (_flow == null) return;
        _flow = null;
        service.Withdraw(this);
    }

    /// <summary>Determines the new target and the stones of an offer. The stones are kept until the player answers.</summary>
    public (int NewTarget, int Stones) Prepare(PopulatedOfferData offer)
    {
        var addedLayout = new CustomBoardLayout(DistributeStones(offer.StonesToAdd));
        var stones = Rotate(_flow!.State.ToCounts());
        _addedStones = Rotate(BoardStateBuilder.GetAddedSlotCounts(stones, addedLayout));
        // An offer without a target keeps the current one.
        var newTarget = offer.NewVictoryAmount > 0 ? offer.NewVictoryAmount : Target;
        return (KeepPlayingMoveHandler.RaiseTarget(OpponentScore, Target, newTarget), _addedStones.Sum());
    }

    /// <summary>Always true, because a boost from an offer is added to the player's powerups.</summary>
    public bool HasPlaceFor(Powerup boost) => true;

    public void Answer(KeepPlayingOffer offer, bool goesOn)
    {
        var flow = _flow;
        _flow = null;
        stats.OnEndGameDecided(isBought: goesOn);
        if (flow == null) return;
        if (!goesOn)
        {
            flow.AcceptLoss();
            return;
        }
        if (offer.Boost != null && flow.LocalPlayer.Stock is LoadoutPowerups powerups) powerups.Add(offer.Boost);
        flow.ContinueRound(_addedStones, offer.NewTarget);
    }

    /// <summary>
    /// Distributes stones over random pits, but ensures that both sides have something to sow: the first six stones go to the
    /// player, the next six to the opponent, and the rest to either side.
    /// </summary>
    private static int[] DistributeStones(int stones)
    {
        var counts = new int[BoardState.SlotCount];
        for (var i = 0; i < stones; i++)
        {
            var side = i / StonesPerSide;
            if (side > 1) side = Random.Range(0, 2);
            var pit = BoardRing.FirstPitOf(side) + Random.Range(0, BoardState.PitsPerSide);
            counts[pit]++;
        }
        return counts;
    }

    /// <summary>Converts stone counts between the board's slot numbering and one that starts at the player's own side.</summary>
    private int[] Rotate(int[] stones) => _flow!.LocalPlayer.Side == 0 ? stones : Seat.Rotate(stones);
}
