using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Ui.Results.Chests;

namespace Varnolo.Ui.Map;

/// <summary>A chest on a map: closed until the player has come to it and taken what is in it.</summary>
internal abstract partial class ChestMapNodeDisplay : MapNodeDisplay, GachaManager.OpenGachaBoxListener
{
    [Injected] private partial GachaManager GachaManager { get; }

    /// <param name="graphicsObject">As the table of chests names it.</param>
    public void SetChestDisplayGraphic(string graphicsObject)
    {
        foreach (var page in new[] { Locked, Unlocked, Completed })
            foreach (var chest in page.Node.AllBelow<ChestDisplay>(onlyActive: false))
                chest.DisplayChest(graphicsObject, isOpen: page == Completed, showsInfo: true);
    }

    /// <summary>The node changes behind the chest that is opened next.</summary>
    public void UnlockAfterBoxOpening() => GachaManager.AddOpenGachaBoxListener(this);

    public void OnOpenGachaBox(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener)
    {
        GachaManager.RemoveOpenGachaBoxListener(this);
        SetActivePage();
    }

    protected override void OnDestroy() => GachaManager?.RemoveOpenGachaBoxListener(this);
}
