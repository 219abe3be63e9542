/*
 * Turns the events of a board show into sounds. Steps, turns and rounds each play a fixed sound,
 * while landing stones climb a scale with a counter that they share with the step and round
 * handlers. A new sow or round sets that counter back, so the scale starts from its lowest note.
 */
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Lets the older board be heard, with the sounds of the newer one.</summary>
internal sealed class BoardNoises
{
    // From G to the C above the next; then the stones begin below again.
    private const int StepsOfStones = 8, G = 3;

    private readonly Noise _landing = new(BoardSounds.StoneLanding, .006f), _storeLanding = new(BoardSounds.StoreLanding, .006f);
    /// <summary>
    /// Landings since the last sow or round event, in pits and stores alike.
    /// </summary>
    private int _landed;

    public BoardNoises(BoardShow show, IStoneLandingSource stones)
    {
        stones.OnStoneLanding += Land;
        show.OnStep += Tell;
        show.OnTurn += static _ => BoardGameSFX.PlayMove(MoveType.StartTurn);
        show.OnTimeOut += static () => BoardGameSFX.PlayMove(MoveType.TurnTimedOut);
        show.OnEmptySide += static _ => BoardGameSFX.PlayMove(MoveType.EmptyBoardSide);
        // A null winner means that a round starts, any other value that it has ended.
        show.OnRound += (_, winner) =>
        {
            _landed = 0;
            if (winner == null) BoardGameSFX.PlayMove(MoveType.StartRound);
            else BoardGameSFX.PlayEnd(isWon: show.Turn(winner.Value * BoardState.Side) == 0);
        };
    }

    private void Tell(BoardStep step, BoardMove? move)
    {
        if (step.Kind == BoardStepKind.Sow) _landed = 0;
        // Kinds without a case, such as Payment, stay silent.
        switch (step.Kind)
        {
            case BoardStepKind.Sow: BoardGameSFX.PlayMove(MoveType.Sow); break;
            case BoardStepKind.Capture: BoardGameSFX.PlayMove(MoveType.Capture); break;
            case BoardStepKind.FreeTurn: BoardGameSFX.PlayMove(MoveType.ExtraMove); break;
            case BoardStepKind.Stones: BoardGameSFX.PlayMove(MoveType.ScoreDraw); break;
            // Swap also stands in when there is no move or its powerup isn't found.
            case BoardStepKind.Powerup: BoardGameSFX.PlayMove(BoostKind.Find(move?.PowerupId)?.Id ?? BoostType.Swap); break;
        }
    }

    private void Land(RawStoneLandingData landing)
    {
        var noise = BoardRing.IsPit(landing.SlotIndex) ? _landing : _storeLanding;
        // The ninth stone has index 8, and 8 % 8 is 0, so it sounds like the first.
        noise.Pitch = Notes.Climb(_landed++ % StepsOfStones, from: G);
        noise.Play();
    }
}
