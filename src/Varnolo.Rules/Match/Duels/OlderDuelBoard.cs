using Varnolo.Match.Older;

namespace Varnolo.Match.Duels;

/// <summary>A duel on the older board without graphics, for the referee. Each powerup can be used once.</summary>
public sealed class OlderDuelBoard
{
    /// <summary>The kind of stone for each player. Without graphics, both can have the same.</summary>
    private static readonly string[] StoneNames = [BallCollection.Pebble, BallCollection.Pebble];

    private readonly BoardRules _rules;
    private readonly int _targetScore;
    private readonly HashSet<(string? Player, string Powerup)> _unusedPowerups;

    public OlderDuelBoard(DuelTerms terms)
    {
        _targetScore = terms.TargetScore;
        _unusedPowerups =
        [
            .. PowerupRule.FromTerms(terms.Boosts1).Select(id => (terms.Player1, id)),
            .. PowerupRule.FromTerms(terms.Boosts2).Select(id => (terms.Player2, id)),
        ];
        _rules = new() { HasPowerup = (player, powerup) => _unusedPowerups.Contains((player, powerup)) };
        _rules.Configure(new() { Player1Id = terms.Player1, Player2Id = terms.Player2 });
        State = new BoardState(
            ActivePlayerId: terms.StartingPlayer,
            Player1Slots: CreateSide(terms.Board[..BoardState.SlotsPerSide]),
            Player2Slots: CreateSide(terms.Board[BoardState.SlotsPerSide..]),
            StateUpdateCounter: 0);

        static BoardStatePlayerSlots CreateSide(int[] stones) =>
            BoardStatePlayerSlots.Of(stones[..BoardState.PitsPerSide], stones[BoardState.PitsPerSide], BallCollection.Pebble);
    }

    public BoardState State { get; private set; }

    /// <summary>The winner, or null while the duel goes on.</summary>
    public string? Winner { get; private set; }

    /// <summary>Plays the move if the rules allow it now.</summary>
    public bool TryPlay(BoardMove move)
    {
        if (Winner != null || !_rules.IsMoveValid(State, move)) return false;
        State = _rules.ApplyMove(State, move);
        if (move.PowerupId is { } powerup) _unusedPowerups.Remove((move.PlayerId, powerup));
        Judge();
        return true;
    }

    /// <summary>Sets the winner if the board has one. After a tie, stones are added until it isn't tied any more.</summary>
    private void Judge()
    {
        while (BoardVerdict.Judge(State, _targetScore) is { } verdict)
        {
            if (verdict.Winner is { } side)
            {
                Winner = _rules.PlayerAt(side);
                return;
            }
            State = BoardRules.BreakTie(State, StoneNames).State;
        }
    }
}
