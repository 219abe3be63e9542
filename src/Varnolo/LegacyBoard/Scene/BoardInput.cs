using Stagix;
using Varnolo.Boards;
using Varnolo.LegacyBoard.Displays;
using Varnolo.Match.Older;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Turns taps into moves. If the player taps a pit while the last stones before their turn are still moving, the tap waits for the turn.</summary>
internal sealed class BoardInput : Stagelet
{
    private readonly Board _board;
    private readonly PowerupDisplayManager _powerups;
    private readonly MoveHighlightDisplay _highlights;
    private readonly Noise _refusalNoise = new(BoardSounds.Refusal, Noise.SlightVariation);
    private EarlyTap? _earlyTap;

    public BoardInput(Board board, PowerupDisplayManager powerups, MoveHighlightDisplay highlights)
    {
        _board = board;
        _powerups = powerups;
        _highlights = highlights;
        board.OnGameStarted += _ => _earlyTap = new(board.Animator.Skin);
        board.Animator.OnSlotTapped += HandleTap;
        board.Animator.OnRoundEnded += (_, _) => _earlyTap?.Clear();
        powerups.OnSelected += () => _earlyTap?.Clear();
    }

    protected override void Update()
    {
        if (_board.IsPaused) _earlyTap?.Clear();
        if (!_board.Flow.IsOwnTurn) return;
        if (_earlyTap?.Take() is { } pit) HandleTap(pit);
    }

    private void HandleTap(int slotIndex)
    {
        var flow = _board.Flow;
        // Between turns there is nothing to release, so an early tap can't lose a powerup.
        var powerup = _powerups.Release();
        if (flow.IsPlayerNext && slotIndex < BoardState.PitsPerSide)
        {
            _earlyTap!.Toggle(slotIndex);
            return;
        }
        // The slot needs no conversion: both the screen and the player's moves number the slots from the player's own side.
        if (flow.IsOwnTurn && flow.SubmitMove(new BoardMove(flow.LocalPlayer.Id, slotIndex, powerup))) return;
        // A powerup that couldn't be used here stays selected for another pit.
        if (powerup != null) _powerups.Select(powerup);
        else if (flow.IsOwnTurn) _highlights.Invite();
        _board.Animator.Skin.GetSlotAgent(slotIndex).PlayRefusal();
        _refusalNoise.Play();
    }
}
