using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Map;

/// <summary>A chest on a map. It is closed until the player has reached it and taken its contents.</summary>
internal abstract partial class ChestMapNodeDisplay : MapNodeDisplay, GachaManager.OpenGachaBoxListener
{
    [Injected] private partial GachaManager GachaManager { get; }

    /// <param name="graphicsObject">The chest's name in the table of chests.</param>
    public void SetChestDisplayGraphic(string graphicsObject)
    {
        Show(Locked, isOpen: false);
        Show(Unlocked, isOpen: false);
        Show(Completed, isOpen: true);

        void Show(Page page, bool isOpen)
        {
            foreach (var chest in page.Node.AllBelow<ChestDisplay>(onlyActive: false)) chest.DisplayChest(graphicsObject, isOpen, showsInfo: true);
        }
    }

    /// <summary>Updates the node when the next chest is opened.</summary>
    public void UnlockAfterBoxOpening() => GachaManager.AddOpenGachaBoxListener(this);

    public void OnOpenGachaBox(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener)
    {
        GachaManager.RemoveOpenGachaBoxListener(this);
        SetActivePage();
    }

    protected override void OnDestroy() => GachaManager?.RemoveOpenGachaBoxListener(this);
}
