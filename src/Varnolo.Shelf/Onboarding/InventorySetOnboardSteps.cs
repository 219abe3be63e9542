using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus.Inventories;

namespace Varnolo.Onboarding;

/// <summary>Points at an item in the inventory.</summary>
internal class InventorySetSelectOnboardStep : FoundOnboardStep
{
    public required Ware SelectItemWare { get; init; }

    protected override Stagenode? Find() => FindInScreens<InventoryItemDisplay>(Shows)?.Node;

    private bool Shows(InventoryItemDisplay display) => display.Item.AnyWare == SelectItemWare;
}

/// <summary>Points at an item in the inventory, after performing actions on it.</summary>
internal sealed class InventorySetActionOnboardStep : InventorySetSelectOnboardStep
{
    public IReadOnlyList<OnboardAction> Actions { get; init; } = [];

    /// <summary>Called every frame until the item is visible. In the last call, performs the actions before the step points at the item.</summary>
    protected override void Wait(float seconds)
    {
        if (Find() is { ActiveInTree: true } itemNode)
        {
            foreach (var action in Actions) action.Act(itemNode);
        }
        base.Wait(seconds);
    }
}

/// <summary>Points at the first perk shards in the inventory.</summary>
internal sealed class OnboardPerkShards : FoundOnboardStep
{
    protected override Stagenode? Find() =>
        FindInScreens<InventoryItemDisplay>(static display => display.Item.MultiWare.Ware?.HasContent<PerkShard>() == true)?.Node;
}
