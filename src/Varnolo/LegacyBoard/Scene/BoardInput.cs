using Stagix;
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
    private int? _earlyTap;

    public BoardInput(Board board, PowerupDisplayManager powerups, MoveHighlightDisplay highlights)
    {
        _board = board;
        _powerups = powerups;
        _highlights = highlights;
        board.OnGameStarted += _ => _earlyTap = null;
        board.Animator.OnSlotTapped += HandleTap;
        board.Animator.OnEnd += (_, _, _) => SetEarlyTap(null);
        powerups.OnSelected += () => SetEarlyTap(null);
    }

    protected override void Update()
    {
        if (_board.IsPaused) SetEarlyTap(null);
        if (_earlyTap is not { } earlyTap || !_board.Flow.IsOwnTurn) return;
        SetEarlyTap(null);
        HandleTap(earlyTap);
    }

    private void HandleTap(int slotIndex)
    {
        var flow = _board.Flow;
        var powerup = _powerups.Release();
        if (flow.IsPlayerNext && slotIndex < BoardState.Pits)
        {
            // A second tap on the same pit cancels the first.
            SetEarlyTap(slotIndex == _earlyTap ? null : slotIndex);
            return;
        }
        // The slot needs no conversion: both the screen and the player's moves number the slots from the player's own side.
        if (flow.IsOwnTurn && flow.SubmitMove(new(flow.Players[0].Id, slotIndex, powerup))) return;
        if (powerup != null) _powerups.Select(powerup);
        else if (flow.IsOwnTurn) _highlights.Invite();
        _board.Animator.Skin.GetSlotAgent(slotIndex).PlayRefusal();
        _refusalNoise.Play();
    }

    private void SetEarlyTap(int? slotIndex)
    {
        if (_earlyTap is { } previousSlot) _board.Animator.Skin.GetSlotAgent(previousSlot).HideEarlyTap();
        _earlyTap = slotIndex;
        if (slotIndex is { } newSlot) _board.Animator.Skin.GetSlotAgent(newSlot).ShowEarlyTap();
    }
}
