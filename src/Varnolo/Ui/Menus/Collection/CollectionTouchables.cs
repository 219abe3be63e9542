using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>The tile of a collectible. Tapping it shows the collectible in the preview.</summary>
internal sealed class CosmeticTouchable : MenuTouchable
{
    public event Action<ICollectible>? OnItemSelected;

    public required ICollectible Collectible { get; init; }

    public override void Touch()
    {
        base.Touch();
        OnItemSelected?.Invoke(Collectible);
    }
}

/// <summary>The button that equips the collectible in the preview.</summary>
internal sealed class EquipTouchable : MenuTouchable
{
    public event Action<BaseCollectible>? OnEquipItem;

    public BaseCollectible? Collectible { get; set; }

    public override void Touch()
    {
        base.Touch();
        if (Collectible != null) OnEquipItem?.Invoke(Collectible);
    }
}
