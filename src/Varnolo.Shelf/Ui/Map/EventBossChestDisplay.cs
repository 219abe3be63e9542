namespace Varnolo.Ui.Map;

/// <summary>A placeholder on the map for the chest of an event's boss. It never opens.</summary>
internal sealed class EventBossChestDisplay : ChestMapNodeDisplay
{
    /// <summary>The chest's name in the table of chests.</summary>
    public string ChestName { get; init; } = "streak_mode_month_box";

    public bool HasBeenOpened => false;

    protected override bool IsAvailable() => false;
    protected override bool IsCompleted() => false;
    protected override void OnOpenNode() { }
    protected override void OnUpdateDisplay() { }
}
