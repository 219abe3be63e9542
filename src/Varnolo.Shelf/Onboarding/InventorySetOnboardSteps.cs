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

    private bool Shows(InventoryItemDisplay display)
    {
        var ware = display.Item.Ware ?? display.Item.MultiWare.Ware;
        return ware == SelectItemWare;
    }
}

/// <summary>Points at an item in the inventory, after performing actions on it.</summary>
internal sealed class InventorySetActionOnboardStep : InventorySetSelectOnboardStep
{
    public IReadOnlyList<OnboardAction> Actions { get; init; } = [];

    // The step stops searching as soon as it has found a visible item, so the actions only run once.
    protected override Stagenode? Find()
    {
        var itemNode = base.Find();
        if (itemNode is { ActiveInTree: true })
        {
            foreach (var action in Actions) action.Act(itemNode);
        }
        return itemNode;
    }
}

/// <summary>Points at the first perk shards in the inventory.</summary>
internal sealed class OnboardPerkShards : FoundOnboardStep
{
    protected override Stagenode? Find() =>
        FindInScreens<InventoryItemDisplay>(static display => display.Item.MultiWare.Ware?.HasContent<PerkShard>() == true)?.Node;
}
