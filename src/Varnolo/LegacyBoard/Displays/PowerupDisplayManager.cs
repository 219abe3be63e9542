using Stagix;
using Varnolo.Art;
using Varnolo.Match.Older;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>The player's boosts and his perk, below the board. One that is taken into the hand waits for its pit.</summary>
internal sealed class PowerupDisplayManager : PowerupBar
{
    private int? _pointedSlot;

    public PowerupDisplayManager(Board board) : base(board, seat: 0)
    {
        foreach (var display in Displays) display.ButtonAction += _ => Tap(display);
        board.OnGameStarted += _ => CurrentPowerup = null;
        board.Show.OnSlotHovered += PointAt;
        board.PutDownAsked = OnTapCancel;
    }

    /// <summary>Told when a powerup was taken into the hand or put down.</summary>
    public event Action? OnSelected;

    public Stagenode Build() => BuildBar("Boosts", Grid.Box(0, 1690, 1080, 160), 204, 160, new HorizontalGroup { Spacing = 41 });

    /// <summary>Shows where it can be used; null puts down what is in the hand.</summary>
    public void Select(string? powerup)
    {
        CurrentPowerup = powerup;
        var show = Board.Show;
        show.ClearMarks();
        if (powerup != null)
        {
            var targets = Board.Flow.FindTargets(Player, powerup).Select(show.Turn).ToHashSet();
            foreach (var slot in show.Skin.Slots)
                if (targets.Contains(slot.SlotIndex)) slot.ShowBoostEligibleHint();
                else slot.ShowOutOfReach();
        }
        ShowForecast();
        Refresh();
        OnSelected?.Invoke();
    }

    /// <summary>Answers whether there was something in the hand.</summary>
    public bool OnTapCancel()
    {
        if (CurrentPowerup == null) return false;
        Select(null);
        return true;
    }

    /// <summary>It leaves the hand, for the pit.</summary>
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
        if (Board.IsHeld) Board.LiftLid();
        else if (display.StateData.IsSelected) Select(null);
        else if (display.StateData.IsAvailable) Select(display.Kind.PowerupId);
        else if (display.StateData.IsOutOfStock) Board.OfferBoost(display.Kind.Id);
        else display.PlayRefusal(isTooDear: Player.Score < display.BoostCost);
    }

    private void PointAt(int slot, bool isThere)
    {
        if (isThere) _pointedSlot = slot;
        else if (_pointedSlot == slot) _pointedSlot = null;
        if (CurrentPowerup != null) ShowForecast();
    }

    /// <summary>Pits tell how many stones would be left, stores what they would win or lose.</summary>
    private void ShowForecast()
    {
        var flow = Board.Flow;
        var show = Board.Show;
        foreach (var slot in show.Skin.Slots) slot.HideForecast();
        if (CurrentPowerup == null || _pointedSlot is not { } target || flow.Foresee(new(Player.Id, target, CurrentPowerup)) is not [.., var last]) return;
        var before = flow.State.ToCounts();
        var then = last.State.ToCounts();
        for (var slot = 0; slot < before.Length; slot++)
        {
            var change = then[slot] - before[slot];
            if (change != 0 || show.Turn(slot) == target)
                show.Skin.GetSlotAgent(show.Turn(slot)).ShowForecast(BoardRing.IsPit(slot) ? $"{then[slot]}" : change > 0 ? $"+{change}" : $"−{-change}");
        }
    }
}
