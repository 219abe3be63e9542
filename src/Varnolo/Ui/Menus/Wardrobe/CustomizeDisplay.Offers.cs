using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Economy.Payments;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;
using Varnolo.Sound;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>What the wardrobe offers, with prices, and how the player buys the piece that they are trying on.</summary>
internal sealed partial class CustomizeDisplay
{
    private readonly PaymentGuard _paymentGuard = new();
    private readonly Noise _refuse = new(UiSounds.Refuse, Noise.SlightVariation);
    private readonly MainButton _buyButton;

    /// <summary>The piece that the player is trying on, or null.</summary>
    private Ware? _previewedWare;

    /// <summary>Returns the wares of a kind that the wardrobe offers. Pieces from bosses come last.</summary>
    private Stock FindStock(string tag)
    {
        var waresOfKind = AssetLoader.Resource!.GetAllLookStageasset(tag);
        var offeredWares = waresOfKind.Where(IsOffered).OrderBy(ware => Unpacker.BossCosmetics.ContainsKey(ware.ID));
        return new Stock(tag, WareInventory.Make(offeredWares));
    }

    /// <summary>Whether the wardrobe offers a ware: any stone, but only pieces from the table of cosmetics.</summary>
    private bool IsOffered(Ware ware) => IsStone(ware) || FindInTable(ware) != null;

    /// <summary>Whether a ware is a stone. All others in the wardrobe are pieces that avatars wear.</summary>
    private static bool IsStone(Ware ware) => !ware.HasContent<AvatarComponent>();

    /// <summary>Builds the tile of a ware. A piece that the player doesn't own has its price, or the level of the boss from whom they can win it.</summary>
    private Card Describe(Ware ware)
    {
        if (IsStone(ware)) return new Card(ItemLook.Of(new(ware)).Picture) { Rarity = RarityLook.Common };
        var isOwned = Player.Inventory.HasWare(ware);
        var isFromBoss = Unpacker.BossCosmetics.TryGetValue(ware.ID, out var level);
        var price = CoinsFor(ware);
        return new(StaticAvatars.Tile(ware.ID, SkinColour))
        {
            Rarity = SkinPreview.FindRarity(FindInTable(ware)?.RarityLabel ?? ""),
            Lock = isFromBoss && !isOwned ? Phrases.CardLock(level) : CombinedText.Empty,
            Amount = price > 0 && !isOwned ? Numbers.Write(price) : CombinedText.Empty,
            Currency = TreasureArt.Coin,
        };
    }

    /// <summary>Shows the button for buying the piece that the player is trying on. Pieces from bosses can't be bought.</summary>
    private void ShowPrice()
    {
        _buyButton.Node.Active = _previewedWare != null;
        if (_previewedWare == null) return;
        var isFromBoss = Unpacker.BossCosmetics.TryGetValue(_previewedWare.ID, out var level);
        _buyButton.Text = isFromBoss ? Phrases.CardLock(level) : Numbers.Write(CoinsFor(_previewedWare));
        _buyButton.Icon = isFromBoss ? IconArt.Lock : TreasureArt.Coin;
        _buyButton.IsInteractable = !isFromBoss;
    }

    private CosmeticItem? FindInTable(Ware ware) => Cosmetics.Data.Cosmetics.Find(item => item.ItemId == ware.ID);

    private int CoinsFor(Ware ware) => FindInTable(ware)?.CoinValue ?? 0;

    private void Buy() => _paymentGuard.Run(async () =>
    {
        if (_previewedWare is not { } ware) return;
        var price = CoinsFor(ware);
        if (Wallet.GetAmount(WalletConst.CoinID) < price)
        {
            _refuse.Play();
            Notice.Show(Node, Phrases.StyleNeedsCoins);
            return;
        }
        var purchase = await Purchases.Buy(WalletPaymentData.Coins(price), new RewardItem(RewardItemType.Cosmetic, ware.ID, 1, ""));
        if (!purchase.IsComplete || IsDestroyed) return;
        // The player owns the piece now. Put it on, and don't mark it as new.
        Player.UndiscoveredInventory.RemoveWare(ware);
        Player.EquipWare(ware);
        _avatarPreview.UpdateEquipped(ware);
        SaveGameManager.ScheduleSave();
        StartRoutine(React(Expressions.Cheer));
        Open(_openType!);
    });
}
