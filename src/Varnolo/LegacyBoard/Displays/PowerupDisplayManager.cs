using Stagix;
using Varnolo.Art;
using Varnolo.Match.Older;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>The player's boosts and perk below the board. After selecting one, the player chooses a pit for it.</summary>
internal sealed class PowerupDisplayManager : PowerupBar
{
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

    public Stagenode Build() => BuildBar("Boosts", Grid.Box(0, 1690, 1080, 160), 204, 160, new HorizontalGroup { Spacing = 41 });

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

    /// <summary>
    /// Shows the effect of using the selected powerup on the slot under the pointer. Pits show how many stones would be left,
    /// and stores how many they would gain or lose.
    /// </summary>
    private void ShowForecast()
    {
        var flow = Board.Flow;
        var animator = Board.Animator;
        foreach (var slot in animator.Skin.Slots) slot.HideForecast();
        if (CurrentPowerup == null || _hoveredSlot is not { } target || flow.Preview(new(Player.Id, target, CurrentPowerup)) is not [.., var last]) return;
        var before = flow.State.ToCounts();
        var after = last.State.ToCounts();
        for (var slot = 0; slot < before.Length; slot++)
        {
            var change = after[slot] - before[slot];
            if (change == 0 && animator.Rotate(slot) != target) continue;
            var forecast = BoardRing.IsPit(slot) ? $"{after[slot]}" : change > 0 ? $"+{change}" : $"−{-change}";
            animator.Skin.GetSlotAgent(animator.Rotate(slot)).ShowForecast(forecast);
        }
    }
}
