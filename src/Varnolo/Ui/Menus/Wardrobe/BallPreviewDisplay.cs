using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Shows a large stone, and below it the stones that the player uses.</summary>
internal sealed class BallPreviewDisplay(Func<PlayerProfile> player, StockDisplay stockDisplay) : WarePreviewDisplay
{
    private const float Side = 300, RowSide = 96;

    private readonly Picture _picture = new();
    private readonly Stagenode _equippedRow = new("In use", Rect.Around(0, -200, 960, RowSide));

    /// <summary>The stone that is shown.</summary>
    public Ware? Ware { get; private set; }

    public override bool CanShowWare(Ware ware) => ware.HasContent<Ball>();

    public override void ShowWare(Ware ware)
    {
        Ware = ware;
        _picture.Sprite = ItemLook.Of(new(ware)).Picture;
        ShowStonesInUse();
    }

    /// <summary>Called when the wardrobe shows another kind of item. This preview is only visible for stones, and begins with the one in use.</summary>
    public override void ChangeCustomizationType()
    {
        var hasStones = stockDisplay.Stock?.Inventory.Wares.Exists(CanShowWare) == true;
        Node.Active = hasStones;
        if (hasStones && stockDisplay.GetCurrentWare() is { } stone) ShowWare(stone);
    }

    protected override void Awake()
    {
        Node.Add(new Stagenode("Stone", Rect.Around(0, 40, Side, Side)) { _picture });
        Node.Add(_equippedRow);
    }

    protected override void UpdateEquipChange() => ShowStonesInUse();

    /// <summary>Rebuilds the row of stones that the player uses. The one in the large preview is bigger.</summary>
    private void ShowStonesInUse()
    {
        foreach (var child in _equippedRow.Children.ToArray()) child.DestroyNow();
        var stones = stockDisplay.Wares.FindAll(player().EquippedInventory.HasWare);
        if (stones.Count == 0) stones = stockDisplay.Wares.FindAll(player().DefaultInventory.HasWare);
        for (var i = 0; i < stones.Count; i++)
        {
            var x = (i - (stones.Count - 1) / 2f) * (RowSide + Grid.Gap);
            var tile = new EquippedBallPreview(stones[i], this).In(Rect.Around(x, 0, RowSide, RowSide));
            tile.Scale = new(stones[i] == Ware ? 1.2f : 1);
            _equippedRow.Add(tile);
        }
    }
}

/// <summary>A stone that the player uses. Tapping it shows it in the large preview.</summary>
internal sealed class EquippedBallPreview(Ware ware, BallPreviewDisplay display) : Widget
{
    public override Vector2 PreferredSize => new(96);

    public void OnTapEquippedBallPreview() => display.ShowWare(ware);

    protected override void Build()
    {
        Node.Add(new Picture(ItemLook.Of(new(ware)).Picture));
        Node.Add(new Button(OnTapEquippedBallPreview));
    }
}
