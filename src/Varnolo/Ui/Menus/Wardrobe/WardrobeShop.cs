using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Payments;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;
using Varnolo.Sound;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>Knows what the wardrobe offers and at what price, and sells the piece that the player is trying on.</summary>
internal sealed partial class WardrobeShop : StageletServiceReceiver
{
    private readonly PaymentGuard _paymentGuard = new();
    private readonly Noise _refuse = new(UiSounds.Refuse, Noise.SlightVariation);

    /// <summary>The piece that the button sells, or null.</summary>
    private Ware? _offeredPiece;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }

    public WardrobeShop() => BuyButton = new(CombinedText.Empty, Buy);

    /// <summary>Raised when the player has bought a piece.</summary>
    public event Action<Ware>? Bought;

    public MainButton BuyButton { get; }

    /// <summary>Returns the wares of a kind that the wardrobe offers. Pieces from bosses come last.</summary>
    public Stock FindStock(string tag)
    {
        var waresOfKind = AssetLoader.Resource!.GetAllLookStageasset(tag);
        var offeredWares = waresOfKind.Where(IsOffered).OrderBy(ware => Unpacker.BossCosmetics.ContainsKey(ware.ID));
        return new Stock(tag, WareInventory.Make(offeredWares));
    }

    /// <summary>Builds the tile of a ware. A piece that the player doesn't own has its price, or the level of the boss from whom they can win it.</summary>
    public Card Describe(Ware ware, Color skinColour)
    {
        if (IsStone(ware)) return new Card(ItemLook.Of(new(ware)).Picture) { Rarity = RarityLook.Common };
        var isOwned = CharacterManager.Player.Inventory.HasWare(ware);
        var isFromBoss = Unpacker.BossCosmetics.TryGetValue(ware.ID, out var level);
        var price = CoinsFor(ware);
        return new(StaticAvatars.Tile(ware.ID, skinColour))
        {
            Rarity = SkinPreview.FindRarity(FindInTable(ware)?.RarityLabel ?? ""),
            Lock = isFromBoss && !isOwned ? Phrases.CardLock(level) : CombinedText.Empty,
            Amount = price > 0 && !isOwned ? Numbers.Write(price) : CombinedText.Empty,
            Currency = TreasureArt.Coin,
        };
    }

    /// <summary>Shows the button for buying a piece, or hides it. Pieces from bosses can't be bought.</summary>
    public void Offer(Ware? piece)
    {
        _offeredPiece = piece;
        BuyButton.Node.Active = piece != null;
        if (piece == null) return;
        var isFromBoss = Unpacker.BossCosmetics.TryGetValue(piece.ID, out var level);
        BuyButton.Text = isFromBoss ? Phrases.CardLock(level) : Numbers.Write(CoinsFor(piece));
        BuyButton.Icon = isFromBoss ? IconArt.Lock : TreasureArt.Coin;
        BuyButton.IsInteractable = !isFromBoss;
    }

    /// <summary>Whether the wardrobe offers a ware: any stone, but only pieces from the table of cosmetics.</summary>
    private bool IsOffered(Ware ware) => IsStone(ware) || FindInTable(ware) != null;

    /// <summary>Whether a ware is a stone. All others in the wardrobe are pieces that avatars wear.</summary>
    private static bool IsStone(Ware ware) => !ware.HasContent<AvatarComponent>();

    private CosmeticItem? FindInTable(Ware ware) => Cosmetics.Data.Cosmetics.Find(item => item.ItemId == ware.ID);

    private int CoinsFor(Ware ware) => FindInTable(ware)?.CoinValue ?? 0;

    private void Buy() => _paymentGuard.Run(async () =>
    {
        if (_offeredPiece is not { } piece) return;
        var price = CoinsFor(piece);
        if (Wallet.GetAmount(WalletConst.CoinID) < price)
        {
            _refuse.Play();
            Notice.Show(Node, Phrases.PaymentFewCoinsText);
            return;
        }
        var purchase = await Purchases.Buy(WalletPaymentData.Coins(price), new RewardItem(RewardItemType.Cosmetic, piece.ID, 1, ""));
        if (purchase.IsComplete && !IsDestroyed) Bought?.Invoke(piece);
    });
}
