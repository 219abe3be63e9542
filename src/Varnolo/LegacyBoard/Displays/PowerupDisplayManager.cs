using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Older;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>The player's boosts and perk below the board. After selecting one, the player chooses a pit for it.</summary>
internal sealed class PowerupDisplayManager : PowerupBar
{
    private static readonly Vector2 ButtonSize = new(204, 160);

    private int? _hoveredSlot;

    public PowerupDisplayManager(Board board) : base(board, seat: 0)
    {
        foreach (var display in Displays) display.ButtonAction += _ => Tap(display);
        board.OnGameStarted += _ => CurrentPowerup = null;
        board.Animator.OnSlotHovered += UpdateHoveredSlot;
        board.DeselectPowerup = OnTapCancel;
    }

    /// <summary>Raised when a powerup was selected or deselected.</summary>
    public event Action? OnSelected;

    public Stagenode Build() => BuildBar(
        "Boosts", Grid.Box(0, 1690, Canvas.Width, ButtonSize.Y), ButtonSize, new HorizontalGroup { Spacing = 41 });

    /// <summary>Selects a powerup and shows where it can be used. Null deselects the current one.</summary>
    public void Select(string? powerup)
    {
        CurrentPowerup = powerup;
        var animator = Board.Animator;
        animator.ClearMarks();
        if (powerup != null)
        {
            var targets = Board.Flow.Powerups.FindTargets(Player, powerup).Select(animator.Rotate).ToHashSet();
            foreach (var slot in animator.Skin.Slots)
                if (targets.Contains(slot.SlotIndex)) slot.ShowBoostEligibleHint();
                else slot.ShowOutOfReach();
        }
        ShowForecast();
        Refresh();
        OnSelected?.Invoke();
    }

    /// <summary>Deselects the current powerup and returns whether there was one.</summary>
    public bool OnTapCancel()
    {
        if (CurrentPowerup == null) return false;
        Select(null);
        return true;
    }

    /// <summary>Deselects the current powerup and returns it, for use on a pit.</summary>
    public string? Release()
    {
        var powerup = CurrentPowerup;
        CurrentPowerup = null;
        return powerup;
    }

    protected override void Update()
    {
        if (CurrentPowerup != null && !Board.Flow.IsTurn) Select(null);
    }

    private void Tap(BoostTouchable display)
    {
        if (Board.IsPaused) Board.Resume();
        else if (display.StateData.IsSelected) Select(null);
        else if (display.StateData.IsAvailable) Select(display.Kind.PowerupId);
        else if (display.StateData.IsOutOfStock) Board.OfferBoost(display.Kind.Id);
        else display.PlayRefusal(isTooExpensive: Player.Score < display.BoostCost);
    }

    private void UpdateHoveredSlot(int slot, bool hasEntered)
    {
        if (hasEntered) _hoveredSlot = slot;
        else if (_hoveredSlot == slot) _hoveredSlot = null;
        if (CurrentPowerup != null) ShowForecast();
    }

    /// <summary>Previews the selected powerup on the slot under the pointer.</summary>
    private void ShowForecast()
    {
        var animator = Board.Animator;
        foreach (var slot in animator.Skin.Slots) slot.HideForecast();
        if (CurrentPowerup == null || _hoveredSlot is not { } target) return;
        var steps = Board.Flow.Preview(new BoardMove(Player.Id, target, CurrentPowerup));
        if (steps.Count == 0) return;
        var before = animator.Rotate(Board.Flow.State.ToCounts());
        var after = animator.Rotate(steps[^1].State.ToCounts());
        foreach (var slot in animator.Skin.Slots)
        {
            var index = slot.SlotIndex;
            if (after[index] != before[index] || index == target) slot.ShowForecast(before[index], after[index]);
        }
    }
}
