using Stagix;
using Varnolo.LegacyBoard.Displays;
using Varnolo.Match.Older;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>The way from a tap to a move. A tap on an own pit that comes while the last stones before the own turn move waits there for it.</summary>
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
            // The same pit takes it back.
            Keep(slot == _earlyTap ? null : slot);
            return;
        }
        // Whatever sits where, the own pits lie below.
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
