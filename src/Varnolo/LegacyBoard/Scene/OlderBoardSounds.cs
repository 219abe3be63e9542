using Varnolo.Boards;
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

    // Whether it's the player's turn, or null between two rounds.
    private bool? _isOwnTurn;

    private OlderBoardSounds() { }

    /// <summary>Adds the sounds to a board.</summary>
    public static void AddTo(BoardAnimator animator, IStoneLandingSource stones)
    {
        var sounds = new OlderBoardSounds();
        stones.OnStoneLanding += landing => sounds.PlayLanding(animator.Skin.GetSlotAgent(landing.SlotIndex));
        animator.OnStep += sounds.PlayStep;
        animator.OnTurn += side => sounds.BeginTurn(isPlayersTurn: side == animator.PlayerSide);
        animator.OnTimeOut += () => sounds.Play(MoveType.TurnTimedOut);
        animator.OnEmptySide += _ => sounds.Play(MoveType.EmptyBoardSide);
        animator.OnRoundBegan += _ =>
        {
            sounds.EndTurns();
            sounds.Play(MoveType.StartRound);
        };
        animator.OnRoundEnded += (_, winningSide) =>
        {
            sounds.EndTurns();
            BoardGameSFX.PlayEnd(isWon: winningSide == animator.PlayerSide);
        };
    }

    private StoneSounds Stones => _isOwnTurn == true ? _ownStones : _opponentsStones;

    /// <summary>Plays the sound of a new turn. An extra turn has already been announced by its own sound.</summary>
    private void BeginTurn(bool isPlayersTurn)
    {
        if (isPlayersTurn == _isOwnTurn) return;
        _isOwnTurn = isPlayersTurn;
        Play(MoveType.StartTurn);
    }

    private void EndTurns()
    {
        _isOwnTurn = null;
        // Until the next turn, stones that land sound like the opponent's.
        _opponentsStones.Begin();
    }

    private void PlayStep(BoardStep step, BoardMove? move)
    {
        switch (step.Kind)
        {
            case BoardStepKind.Sow:
                Stones.Begin();
                Play(MoveType.Sow);
                break;
            case BoardStepKind.Capture: Play(MoveType.Capture); break;
            case BoardStepKind.FreeTurn: Play(MoveType.ExtraMove); break;
            // All added stones sound like those that are added after a draw.
            case BoardStepKind.Stones: Play(MoveType.ScoreDraw); break;
            // Powerups that only exist on this board sound like a swap.
            case BoardStepKind.Powerup: Play(BoostKind.Find(move?.PowerupId)?.Id ?? BoostType.Swap); break;
        }
    }

    private void Play(string moveType) => BoardGameSFX.PlayMove(moveType, _isOwnTurn == true);

    private void PlayLanding(SlotAgent slot) => Stones.Land(slot.StoneCount, isStore: !BoardRing.IsPit(slot.SlotIndex))?.Play();
}
