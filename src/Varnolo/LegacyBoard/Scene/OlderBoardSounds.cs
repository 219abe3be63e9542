using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Plays the sounds of the older board, which are the same as on the newer one.</summary>
internal sealed class OlderBoardSounds
{
    private readonly StoneSounds _ownStones = StoneSounds.OfPlayer(), _opponentsStones = StoneSounds.OfOpponent();

    // Null while a round is being laid out.
    private bool? _isOwnTurn;

    public OlderBoardSounds(BoardAnimator show, IStoneLandingSource stones)
    {
        stones.OnStoneLanding += Land;
        show.OnStep += Tell;
        show.OnTurn += side => BeginTurn(isOwn: show.Turn(side * BoardState.Side) == 0);
        show.OnTimeOut += () => Play(MoveType.TurnTimedOut);
        show.OnEmptySide += _ => Play(MoveType.EmptyBoardSide);
        show.OnRound += (_, winner) =>
        {
            _isOwnTurn = null;
            Stones.Begin();
            if (winner == null) Play(MoveType.StartRound);
            else BoardGameSFX.PlayEnd(isWon: show.Turn(winner.Value * BoardState.Side) == 0);
        };
    }

    private StoneSounds Stones => _isOwnTurn == true ? _ownStones : _opponentsStones;

    /// <summary>Plays the sound of a new turn. An extra turn has already been announced by its own sound.</summary>
    private void BeginTurn(bool isOwn)
    {
        if (isOwn == _isOwnTurn) return;
        _isOwnTurn = isOwn;
        Play(MoveType.StartTurn);
    }

    private void Tell(BoardStep step, BoardMove? move)
    {
        switch (step.Kind)
        {
            case BoardStepKind.Sow:
                Stones.Begin();
                Play(MoveType.Sow);
                break;
            case BoardStepKind.Capture: Play(MoveType.Capture); break;
            case BoardStepKind.FreeTurn: Play(MoveType.ExtraMove); break;
            case BoardStepKind.Stones: Play(MoveType.ScoreDraw); break;
            case BoardStepKind.Powerup: Play(BoostKind.Find(move?.PowerupId)?.Id ?? BoostType.Swap); break;
        }
    }

    private void Play(string move) => BoardGameSFX.PlayMove(move, _isOwnTurn == true);

    private void Land(RawStoneLandingData landing) => Stones.Land(stones: 1, isStore: !BoardRing.IsPit(landing.SlotIndex))?.Play();
}
