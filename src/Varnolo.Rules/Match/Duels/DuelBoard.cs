using Varnolo.Match.Engine;

namespace Varnolo.Match.Duels;

/// <summary>A duel without graphics, from one player's seat. The referee uses it, and players use it to replay their own duel.</summary>
public sealed class DuelBoard
{
    // More steps than a match can need between two moves. The limit keeps a board that never settles from hanging the program.
    private const int MaxStepsToSettle = 100;

    private readonly IMatchStateService _match;

    public DuelBoard(DuelTerms terms, string seat) : this(terms.CreateParameters(seat), new MatchStateService()) { }

    /// <summary>Starts the duel in a match service that other code may be listening to.</summary>
    public DuelBoard(MatchParameters parameters, IMatchStateService match)
    {
        _match = match;
        match.StartMatch(parameters);
        Settle();
    }

    public MatchData Match => _match.CurrentMatchData!;
    public bool HasEnded => _match.GetCurrentPhase() == RoundPhase.None;

    /// <summary>The player whose turn it is, or null after the end.</summary>
    public string? TurnPlayer => !HasEnded && Match.TryGetLastTurn(out var turn) ? turn.TurnPlayerId : null;

    /// <summary>The winner, or null while the duel goes on.</summary>
    public string? Winner
    {
        get
        {
            if (!HasEnded || !Match.TryGetEnd(out var end)) return null;
            return (end.MovePlayed.MoveData as EndMatchMoveData)?.WinningPlayerId;
        }
    }

    /// <summary>The number of stones in each slot, numbered from this seat.</summary>
    public int[] Stones => Match.TryGetLastBoardState(out var board) ? [.. board.Slots.Select(static slot => slot.StoneCount)] : [];

    /// <summary>Plays the action if the rules allow it now.</summary>
    public bool TryPlay(DuelAction action)
    {
        if (HasEnded) return false;
        var isPlayed = action.Kind == DuelActionKind.TimedOut ? TryEndTurn(action.Player) : TrySubmit(action.ToMove(Match.MatchParameters));
        if (isPlayed) Settle();
        return isPlayed;
    }

    private bool TryEndTurn(string player)
    {
        if (player != TurnPlayer) return false;
        _match.AddTurnTimedOutMove();
        return true;
    }

    private bool TrySubmit(Move? move) => move != null && _match.TrySubmitMove(move);

    /// <summary>Runs the match until a player has to move or it has ended.</summary>
    private void Settle()
    {
        for (var step = 0; step < MaxStepsToSettle; step++)
        {
            if (HasEnded || _match.IsWaitingForMove) return;
            _match.Update();
        }
        if (!HasEnded && !_match.IsWaitingForMove) throw new InvalidOperationException("[DuelBoard] The match is neither waiting for a move nor over");
    }
}
