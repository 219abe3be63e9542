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

    /// <summary>The game that waits for the player's answer, or null if there is no offer.</summary>
    private BoardFlow? _waitingGame;
    private int[] _addedStones = [];

    private BoardFlow Game => _waitingGame ?? throw new InvalidOperationException("[LastChance] There is no offer");

    public bool HasOffer(BoardFlow flow) => service.HasOffer(DescribeRound(flow));

    public bool Ask(BoardFlow flow)
    {
        _waitingGame = flow;
        if (!service.Ask(this, DescribeRound(flow))) return false;
        stats.OnEndGameDisplayed();
        return true;
    }

    public void Withdraw()
    {
        if (_waitingGame == null) return;
        _waitingGame = null;
        service.Withdraw(this);
    }

    /// <summary>Determines the new target and the stones of an offer. The stones are kept until the player answers.</summary>
    public (int NewTarget, int Stones) Prepare(PopulatedOfferData offer, LostRound round)
    {
        var addedLayout = new CustomBoardLayout(DistributeStones(offer.StonesToAdd));
        // Layouts start at the player's own side.
        var stonesFromOwnSide = Rotate(Game.State.ToCounts());
        var addedFromOwnSide = BoardStateBuilder.GetAddedSlotCounts(stonesFromOwnSide, addedLayout);
        _addedStones = Rotate(addedFromOwnSide);
        // An offer without a target keeps the current one.
        var newTarget = offer.NewVictoryAmount > 0 ? offer.NewVictoryAmount : round.Target;
        return (KeepPlayingMoveHandler.RaiseTarget(round.OpponentScore, round.Target, newTarget), _addedStones.Sum());
    }

    /// <summary>Always true, because a boost from an offer is added to the player's powerups.</summary>
    public bool HasPlaceFor(Powerup boost) => true;

    public void Answer(KeepPlayingOffer offer, bool goesOn)
    {
        var game = _waitingGame;
        _waitingGame = null;
        stats.OnEndGameDecided(isBought: goesOn);
        if (game == null) return;
        if (!goesOn)
        {
            game.AcceptLoss();
            return;
        }
        if (offer.Boost != null && game.LocalPlayer.Stock is LoadoutPowerups powerups) powerups.Add(offer.Boost);
        game.ContinueRound(_addedStones, offer.NewTarget);
    }

    private static LostRound DescribeRound(BoardFlow game) => new(
        game.Continues,
        game.Standings.Target,
        game.LocalPlayer.Score,
        game.Opponent.Score,
        Number: game.Standings.Round + 1,
        Rounds: game.Terms!.Rounds,
        LosesMatch: game.Standings.WinsGameWithRound(game.Opponent));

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
    private int[] Rotate(int[] stones) => Game.LocalPlayer.Side == 0 ? stones : Seat.Rotate(stones);
}
