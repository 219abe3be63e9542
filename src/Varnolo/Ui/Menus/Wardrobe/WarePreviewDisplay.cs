using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Shows a large preview of a ware. Each kind of ware has its own subclass.</summary>
internal abstract class WarePreviewDisplay : Stagelet
{
    public abstract bool CanShowWare(Ware ware);

    public abstract void ShowWare(Ware ware);

    public virtual void UpdateEquipped(Ware ware) => UpdateEquipChange();

    public virtual void UpdateUnequipped(Ware ware) => UpdateEquipChange();

    /// <summary>Called when the player switches to another kind of ware.</summary>
    public virtual void ChangeCustomizationType() { }

    protected virtual void UpdateEquipChange() { }
}
