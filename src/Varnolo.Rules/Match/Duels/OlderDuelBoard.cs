using Varnolo.Match.Older;

namespace Varnolo.Match.Duels;

/// <summary>A duel on the older board without graphics, for the referee. Each powerup can be used once.</summary>
public sealed class OlderDuelBoard
{
    private static readonly string[] StoneNames = [BallCollection.Pebble, BallCollection.Pebble];

    private readonly BoardRules _rules;
    private readonly int _target;
    private readonly HashSet<(string? Player, string Powerup)> _held;

    public OlderDuelBoard(DuelTerms terms)
    {
        _target = terms.TargetScore;
        _held =
        [
            .. PowerupRule.FromTerms(terms.Boosts1).Select(id => (terms.Player1, id)),
            .. PowerupRule.FromTerms(terms.Boosts2).Select(id => (terms.Player2, id)),
        ];
        _rules = new() { IsHeld = (player, powerup) => _held.Contains((player, powerup)) };
        _rules.Configure(new() { Player1Id = terms.Player1, Player2Id = terms.Player2 });
        State = new(terms.StartingPlayer, Lay(terms.Board[..BoardState.Side]), Lay(terms.Board[BoardState.Side..]), 0);

        static BoardStatePlayerSlots Lay(int[] stones) => BoardStatePlayerSlots.Of(stones[..BoardState.Pits], stones[BoardState.Pits], BallCollection.Pebble);
    }

    public BoardState State { get; private set; }

    /// <summary>Null while the duel goes on.</summary>
    public string? Winner { get; private set; }

    /// <summary>Plays the move if the rules allow it now.</summary>
    public bool TryPlay(BoardMove move)
    {
        if (Winner != null || !_rules.IsMoveValid(State, move)) return false;
        State = _rules.ApplyMove(State, move);
        if (move.PowerupId is { } powerup) _held.Remove((move.PlayerId, powerup));
        while (BoardVerdict.Judge(State, _target) is { } verdict)
        {
            if (verdict.Winner is { } side)
            {
                Winner = _rules.PlayerAt(side);
                break;
            }
            State = BoardRules.BreakTie(State, StoneNames).State;
        }
        return true;
    }
}
