using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Cosmetics;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>
/// A tile for each skin. The one in use comes first, then the other unlocked ones, then those that the player can win soon, and finally later ones, which
/// can't be selected yet.
/// </summary>
/// <param name="pictures">Contains a picture for each skin.</param>
/// <param name="select">Called when the player taps a skin.</param>
internal sealed class SkinTiles(AssetRegistry pictures, Action<ICollectible> select)
{
    private readonly TileGrid _grid = new();
    private readonly List<(CataloguedCollectible Skin, Card Card)> _tiles = [];
    private readonly List<Card> _laterCards = [];

    public Stagenode Build() => _grid.At(0, TileGrid.Top);

    /// <summary>Returns the tile of a skin, or null if it isn't shown.</summary>
    public Stagenode? Find(string skinId) => _tiles.Find(tile => tile.Skin.Id == skinId).Card?.Node;

    /// <summary>Replaces all tiles.</summary>
    /// <param name="laterSkins">The skins that can't be selected yet. They are shown as far as there is room.</param>
    public void Show(IReadOnlyList<CataloguedCollectible> skins, IReadOnlyList<Cosmetic> laterSkins)
    {
        _tiles.Clear();
        _laterCards.Clear();
        _grid.Clear();
        foreach (var skin in skins) AddTile(skin);
        foreach (var skin in laterSkins.Take(_grid.CountFree(skins.Count))) AddLaterTile(skin);
        _grid.Arrange(GetSortedCards());
        UpdateMarks(selected: null);
    }

    /// <summary>Lets the tiles slide to their new places after the player has chosen another skin to use.</summary>
    public void Sort() => _grid.Rearrange(GetSortedCards());

    /// <summary>Marks the selected skin, the one in use and the new ones.</summary>
    public void UpdateMarks(CataloguedCollectible? selected)
    {
        foreach (var (skin, card) in _tiles)
        {
            card.IsChosen = skin == selected;
            card.IsInUse = skin.IsEquipped;
            card.IsNew = !skin.IsViewed;
        }
    }

    /// <summary>Moves the tiles towards their places. Must be called every frame.</summary>
    public void Advance() => _grid.Advance();

    private Card[] GetSortedCards()
    {
        var sortedTiles = _tiles.OrderByDescending(static tile => tile.Skin.IsEquipped).ThenByDescending(static tile => tile.Skin.IsUnlocked);
        return [.. sortedTiles.Select(static tile => tile.Card), .. _laterCards];
    }

    private void AddTile(CataloguedCollectible skin)
    {
        pictures.TryGetAsset(skin.Id, out var asset);
        var card = new Card(asset!.Image)
        {
            IsBoard = skin.Data is BoardCosmetic,
            Rarity = SkinPreview.FindRarity(skin.Data.Rarity),
            Lock = skin.IsUnlocked ? CombinedText.Empty : Phrases.CardLock(skin.Data.UnlockLevel),
        };
        var touchable = new CosmeticTouchable { Collectible = skin };
        touchable.OnItemSelected += select;
        _tiles.Add((skin, card));
        _grid.Add(CombinedText.FromTable(skin.Data.ItemName).ToEnglish(), card, touchable);
    }

    private void AddLaterTile(Cosmetic skin)
    {
        if (!pictures.TryGetAsset(skin.Id, out var asset)) return;
        var card = new Card(asset.Image) { IsBoard = skin is BoardCosmetic, Rarity = RarityLook.Locked, Lock = Phrases.CardLock(skin.UnlockLevel) };
        _laterCards.Add(card);
        _grid.Add("Later", card);
    }
}
