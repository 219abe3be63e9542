using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Shows large what a ware looks like. There is one for each kind of wares.</summary>
internal abstract class WarePreviewDisplay : Stagelet
{
    public abstract bool CanShowWare(Ware ware);

    public abstract void ShowWare(Ware ware);

    public virtual void UpdateEquipped(Ware ware) => UpdateEquipChange();

    public virtual void UpdateUnequipped(Ware ware) => UpdateEquipChange();

    /// <summary>Another kind of wares is listed now.</summary>
    public virtual void ChangeCustomizationType() { }

    protected virtual void UpdateEquipChange() { }
}
