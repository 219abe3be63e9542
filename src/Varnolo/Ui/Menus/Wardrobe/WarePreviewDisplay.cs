using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Shows a large preview of a ware. There is one for each kind of ware.</summary>
internal abstract class WarePreviewDisplay : Stagelet
{
    public abstract bool CanShowWare(Ware ware);

    public abstract void ShowWare(Ware ware);

    public virtual void UpdateEquipped(Ware ware) => UpdateEquipChange();

    public virtual void UpdateUnequipped(Ware ware) => UpdateEquipChange();

    /// <summary>Called when another kind of ware is shown.</summary>
    public virtual void ChangeCustomizationType() { }

    protected virtual void UpdateEquipChange() { }
}
