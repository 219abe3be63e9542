using Stagix;
using Varnolo.Art;
using Varnolo.Players.Mercantile;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>A page of the inventory: a large preview of the selected item, and below it a tile for each item.</summary>
public sealed class InventoryDisplaySet : Stagelet
{
    private static readonly Clip DeselectBump = new(new ClipTrack(ClipProperty.Scale, new(new(0, 1), new(.08f, .95f), new(.2f, 1))));

    private readonly TileGrid _grid = new() { Rows = 1 };

    /// <summary>Raised with the selected item, or null if there is none.</summary>
    public event Action<InventoryItemDisplay?>? OnInventoryItemDisplaySelect;

    public required Func<IEnumerable<InventoryItemDisplay.ItemCache>> GetInventoryItems { get; init; }

    /// <summary>The inventories that contain the items. The page is updated when they change.</summary>
    public required IReadOnlyList<Inventory> Sources { get; init; }

    public required InventoryPreviewDisplay PreviewDisplay { get; init; }

    /// <summary>Returns what the main button below the preview does with an item. The action must update this page if it changes anything.</summary>
    internal Func<InventoryDisplaySet, InventoryItemDisplay.ItemCache, ItemAction> FindMainAction { get; init; } = static (_, _) => ItemAction.None;

    /// <summary>Returns what the second button does with an item: add it to the loadout, or remove it.</summary>
    internal Func<InventoryDisplaySet, InventoryItemDisplay.ItemCache, ItemAction> FindLoadoutAction { get; init; } = static (_, _) => ItemAction.None;

    /// <summary>Returns whether the player hasn't looked at an item yet.</summary>
    public Predicate<InventoryItemDisplay.ItemCache> IsNew { get; init; } = static _ => false;

    /// <summary>Returns items that the player can get later, which are shown with a padlock.</summary>
    public Func<IEnumerable<Card>> GetLockedItems { get; init; } = static () => [];

    public InventoryItemDisplay? Selected => SelectableDisplay.GetSelected<InventoryItemDisplay>(_grid.Node);

    /// <summary>Rebuilds the tiles. Keeps the selection if that item still exists, otherwise selects the first one.</summary>
    public void UpdateDisplay() => RebuildTiles(itemToSelect: Selected?.Item);

    /// <summary>Rebuilds the tiles, and selects an item or, if this page doesn't contain it, the first one.</summary>
    internal void RebuildTiles(InventoryItemDisplay.ItemCache? itemToSelect)
    {
        _grid.Clear();
        List<InventoryItemDisplay> displays = [];
        foreach (var item in GetInventoryItems()) displays.Add(AddTile(item));
        Card[] lockedCards = [.. GetLockedItems()];
        foreach (var card in lockedCards) _grid.Add("Locked", card);
        _grid.Arrange([.. displays.Select(static display => display.Card), .. lockedCards]);

        var chosen = displays.Find(display => display.Item.HasSameContent(itemToSelect)) ?? displays.FirstOrDefault();
        if (chosen != null) chosen.Node.Get<SelectableDisplay>()!.Select();
        else UpdateDisplaySelected(null);
    }

    /// <summary>Updates the preview of the selected item.</summary>
    public void UpdateDisplaySelected() => UpdateDisplaySelected(Selected);

    /// <summary>Shows an item in the preview and notifies listeners that it's selected. Null means that there are no items.</summary>
    public void UpdateDisplaySelected(InventoryItemDisplay? display)
    {
        if (display == null) PreviewDisplay.Hide();
        else PreviewDisplay.PreviewInventoryItem(display.Item, FindMainAction(this, display.Item), FindLoadoutAction(this, display.Item));
        OnInventoryItemDisplaySelect?.Invoke(display);
    }

    protected override void Awake() => Node.Add(_grid.At(0, TileGrid.Top));

    protected override void OnEnable()
    {
        foreach (var source in Sources) source.InventoryUpdated += UpdateDisplay;
        UpdateDisplay();
    }

    protected override void OnDisable()
    {
        foreach (var source in Sources) source.InventoryUpdated -= UpdateDisplay;
    }

    private InventoryItemDisplay AddTile(InventoryItemDisplay.ItemCache item)
    {
        var look = ItemLook.Of(item);
        var isUsedUp = look.Amount == 0;
        var card = new Card(look.Picture) { Rarity = RarityLook.Common, Amount = look.Count, IsNew = IsNew(item), IsEmpty = isUsedUp };
        var display = new InventoryItemDisplay(this, item, card);
        var selectable = new SelectableDisplay { SelectionGroup = _grid.Node, SelectClip = Motions.Bump, DeselectClip = DeselectBump };
        _grid.Add(look.Name.ToEnglish(), card, new Animatable(), selectable, display);
        return display;
    }
}
