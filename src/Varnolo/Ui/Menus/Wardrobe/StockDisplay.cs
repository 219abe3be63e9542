using System.Numerics;
using Stagix;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Shows the items in a <see cref="Stock"/> as tiles: first the default ones, then those that the player owns, then the others.</summary>
/// <param name="describe">Returns a card with the picture and price of an item.</param>
internal sealed class StockDisplay(Func<PlayerProfile> player, Func<Ware, Card> describe) : Widget
{
    private readonly TileGrid _grid = new();
    private readonly List<WareDisplay> _wareDisplays = [];
    private readonly List<Card> _extraCards = [];

    /// <summary>Raised before the tiles of a stock are created.</summary>
    public event Action? OnLoadTab;

    /// <summary>Raised after the tiles of a stock have been created. Handlers can add further ones with <see cref="AddLast"/>.</summary>
    public event Action? OnStockUpdate;

    /// <summary>Raised when the player taps a tile.</summary>
    public event Action<Ware>? OnEquip, OnUnequip, OnPreview;

    /// <summary>What the game offers here. The player may own further wares of this kind, which have a tile, too.</summary>
    public Stock? Stock { get; private set; }

    public IReadOnlyList<WareDisplay> WareDisplays => _wareDisplays;

    /// <summary>All wares that have a tile, in the order of the tiles.</summary>
    public List<Ware> Wares => _wareDisplays.ConvertAll(static display => display.Ware);

    public override Vector2 PreferredSize => new(Canvas.Width, 700);

    private PlayerProfile Player => player();

    /// <summary>Whether the tiles show things that avatars can wear. All wares in a stock are of the same kind, so the first one tells.</summary>
    public bool IsShowingLookItems => Wares is [var first, ..] && Look.HasLookContent(first);

    /// <summary>Replaces the tiles with those of another stock.</summary>
    public void ShowStock(Stock stock)
    {
        ClearStock();
        Stock = stock;
        CreateTiles(GetDisplayWares(stock));
        UpdateWares();
    }

    public void ClearStock()
    {
        _grid.Clear();
        _wareDisplays.Clear();
        _extraCards.Clear();
    }

    /// <summary>Adds an extra tile after the wares.</summary>
    public void AddLast(string name, Card card, MenuTouchable touchable)
    {
        _extraCards.Add(card);
        _grid.Add(name, card, touchable);
    }

    /// <summary>Marks the tiles of the wares that the player uses.</summary>
    public void UpdateWares()
    {
        var wares = Wares;
        var usesDefault = !wares.Exists(Player.IsWareEquipped) && wares.Exists(Player.DefaultInventory.HasWare);
        foreach (var display in _wareDisplays) display.UpdateDisplay(usesDefault);
    }

    /// <summary>Returns the ware of this stock that the player uses, or the default one if they use none.</summary>
    public Ware? GetCurrentWare()
    {
        if (Stock == null) return null;
        var wares = Stock.Inventory.Wares;
        return wares.Find(Player.IsWareEquipped) ?? wares.Find(Player.DefaultInventory.HasWare);
    }

    /// <summary>Returns the wares of the stock and those that the player already owns, in the order in which they are shown.</summary>
    public List<Ware> GetDisplayWares(Stock stock)
    {
        var ownedOutsideStock = stock.GetStockableWares(Player.Inventory);
        var stocked = stock.Inventory.Wares.Distinct();
        return
        [
            .. ownedOutsideStock.Concat(stocked)
                .OrderByDescending(Player.DefaultInventory.HasWare)
                .ThenByDescending(Player.Inventory.HasWare),
        ];
    }

    protected override void Build() => Node.Add(_grid.In(Rect.Around(default, Node.Size)));

    protected override void Update() => _grid.Advance();

    private void CreateTiles(List<Ware> wares)
    {
        OnLoadTab?.Invoke();
        foreach (var ware in wares)
        {
            var display = new WareDisplay(ware, describe(ware), Player);
            display.OnEquip += equipped => OnEquip?.Invoke(equipped);
            display.OnUnequip += unequipped => OnUnequip?.Invoke(unequipped);
            display.OnPreview += previewed => OnPreview?.Invoke(previewed);
            _wareDisplays.Add(display);
            _grid.Add(ware.ID, display.Card, display);
        }
        OnStockUpdate?.Invoke();
        _grid.Arrange([.. _wareDisplays.Select(static display => display.Card), .. _extraCards]);
    }
}
