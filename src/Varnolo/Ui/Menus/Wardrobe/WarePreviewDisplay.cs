using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Shows a large preview of a ware. Each kind of ware has its own subclass.</summary>
internal abstract class WarePreviewDisplay : Stagelet
{
    public abstract bool CanShowWare(Ware ware);

    public abstract void ShowWare(Ware ware);

    /// <summary>Called when the player has begun to use a ware.</summary>
    public virtual void UpdateEquipped(Ware ware) => UpdateEquipChange();

    /// <summary>Called when the player no longer uses a ware.</summary>
    public virtual void UpdateUnequipped(Ware ware) => UpdateEquipChange();

    /// <summary>Called when the tiles show another kind of ware. The preview appears or disappears.</summary>
    public virtual void ChangeCustomizationType() { }

    /// <summary>Called in both cases, for previews that don't distinguish them.</summary>
    protected virtual void UpdateEquipChange() { }
}
