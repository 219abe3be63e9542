namespace Varnolo.Ui.Map;

/// <summary>Keeps the place of a chest for an event's boss on the map: it never opens.</summary>
internal sealed class EventBossChestDisplay : ChestMapNodeDisplay
{
    /// <summary>As the table of chests names it.</summary>
    public string ChestName { get; init; } = "streak_mode_month_box";

    public bool HasBeenOpened => false;

    protected override bool IsAvailable() => false;
    protected override bool IsCompleted() => false;
    protected override void OnOpenNode() { }
    protected override void OnUpdateDisplay() { }
}
