using Stagix;
using Varnolo.LegacyBoard.Displays;
using Varnolo.Match.Older;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>
/// Turns taps into moves. A tap on one of the player's pits that comes while the last stones before their turn are
/// moving is kept until the turn begins.
/// </summary>
internal sealed class BoardInput : Stagelet
{
    private readonly Board _board;
    private readonly PowerupDisplayManager _powerups;
    private readonly MoveHighlightDisplay _highlights;
    private readonly Noise _refusal = new(BoardSounds.Refusal, Noise.Slight);
    private int? _earlyTap;

    public BoardInput(Board board, PowerupDisplayManager powerups, MoveHighlightDisplay highlights)
    {
        _board = board;
        _powerups = powerups;
        _highlights = highlights;
        board.OnGameStarted += _ => _earlyTap = null;
        board.Show.OnSlotTapped += Tap;
        board.Show.OnEnd += (_, _, _) => Keep(null);
        powerups.OnSelected += () => Keep(null);
    }

    protected override void Update()
    {
        if (_board.IsHeld) Keep(null);
        if (_earlyTap is not { } early || !_board.Flow.IsOwnTurn) return;
        Keep(null);
        Tap(early);
    }

    private void Tap(int slot)
    {
        var flow = _board.Flow;
        var powerup = _powerups.Release();
        if (flow.LeadsToOwnTurn && slot < BoardState.Pits)
        {
            // A second tap on the same pit cancels the first.
            Keep(slot == _earlyTap ? null : slot);
            return;
        }
        // Moves number the slots from the mover's side, and the screen does the same for the local player.
        if (flow.IsOwnTurn && flow.SubmitMove(new(flow.Players[0].Id, slot, powerup))) return;
        if (powerup != null) _powerups.Select(powerup);
        else if (flow.IsOwnTurn) _highlights.Invite();
        _board.Show.Skin.GetSlotAgent(slot).PlayRefusal();
        _refusal.Play();
    }

    private void Keep(int? slot)
    {
        if (_earlyTap is { } before) _board.Show.Skin.GetSlotAgent(before).HideKeptTap();
        _earlyTap = slot;
        if (slot is { } kept) _board.Show.Skin.GetSlotAgent(kept).ShowKeptTap();
    }
}
