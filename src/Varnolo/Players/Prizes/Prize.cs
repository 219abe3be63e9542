using Stagix;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.Prizes;

/// <summary>
/// A single prize: an amount of a currency, a powerup, a ware, several of the same ware, lives, or a time of
/// infinite lives. It also stores where it came from and whether a player can get it only once.
/// </summary>
public sealed class Prize
{
    public const string ColorContext = "color";
    private const string NoSource = "Unspecified", RewardRarity = "common";

    internal static readonly TimeSpan DefaultInfiniteLives = TimeSpan.FromMinutes(30);

    private readonly List<ClaimListener> _claimListeners = [];

    public Prize() { }

    public Prize(CurrencyAmount amount) => CurrencyAmount = amount;

    public Prize(Powerup powerup)
    {
        PrizeType = Type.Powerup;
        Powerup = powerup;
    }

    public Prize(Ware ware)
    {
        PrizeType = Type.Ware;
        Ware = ware;
    }

    public Prize(MultiWare multiWare)
    {
        PrizeType = Type.MultiWare;
        MultiWare = multiWare;
        // In the wallet, everything that is counted is a currency.
        WalletItem = new CurrencyWallet(multiWare.Ware!.ID, multiWare.Amount);
    }

    /// <summary>Creates a prize that counts as a currency, whatever item of the wallet it contains.</summary>
    public Prize(WalletItem walletItem) : this(Type.Currency) => WalletItem = walletItem;

    /// <summary>Creates a prize that counts as a currency, whatever reward the player gets.</summary>
    public Prize(RewardItem rewardItem) : this(Type.Currency) => RewardItem = rewardItem;

    public enum Type { Currency = 0, Powerup = 1, Ware = 2, MultiWare = 3, Life = 4, InfiniteLives = 5 }

    public interface ClaimListener
    {
        void OnClaim(Prize prize);
    }

    /// <summary>The content of a ware that decides whether players may be offered more of it.</summary>
    public interface MultiWareProviderAvailability
    {
        bool IsAvailable(PlayerProfile player, MultiWare multiWare);
    }

    /// <summary>Remembers which unique prizes the player has claimed.</summary>
    public interface UniquePrizeClaimer
    {
        void Claim(string uniquePrizeId);
        bool IsClaimed(string uniquePrizeId);
    }

    /// <summary>Provides additional information for displaying a prize, by key.</summary>
    public interface ContextProvider
    {
        bool HasContext(string key);
    }

    public interface ContextProvider<out T> : ContextProvider
    {
        T GetContext(string key);
    }

    /// <summary>Where the prize comes from, such as a buff that adds to it.</summary>
    public interface Source
    {
        Descriptor GetSourceDescriptor();
    }

    public sealed record Descriptor(Sprite Sprite, Color Color);

    public Type PrizeType { get; private init; }

    /// <summary>The amount, if the prize is a currency. Setting this also replaces <see cref="WalletItem"/>.</summary>
    public CurrencyAmount CurrencyAmount
    {
        get;
        set
        {
            field = value;
            if (PrizeType == Type.Currency && value.Currency != null)
                WalletItem = new CurrencyWallet(WalletConst.ConvertToWalletConst(value.Currency.ID), value.IntValue);
        }
    }

    /// <summary>What is added to the wallet when the prize is claimed, if anything.</summary>
    public WalletItem? WalletItem { get; private set; }
    public Powerup? Powerup { get; }
    public Ware? Ware { get; }
    public MultiWare MultiWare { get; }
    public int Lives { get; private init; }
    public TimeSpan InfiniteLivesDuration { get; private init; } = DefaultInfiniteLives;

    /// <summary>Whether players can only get the prize once. Their profile then stores the <see cref="UniqueId"/>.</summary>
    public bool Unique { get; set; }
    public string? UniqueId { get; set; }

    /// <summary>The buff that has added the prize to others, or null. Prizes of different buffs are shown separately.</summary>
    public Source? PrizeMaker { get; set; }

    /// <summary>Information for displaying the prize that takes precedence over that of its content.</summary>
    public List<ContextProvider> ContextProviders { get; private init; } = [];

    /// <summary>Where the player got the prize, for reports: the type and the name of the source, for example "Chest" and "star".</summary>
    public string PrizeSource { get; private set; } = NoSource;
    public string? PrizeSourceName { get; private set; }

    /// <summary>The reward from which the prize was created.</summary>
    public RewardItem? RewardItem { get; internal set; }

    public static Prize MakeLivesPrize(int amount) => new(Type.Life) { Lives = amount };

    public static Prize MakeInfiniteLivesPrize(TimeSpan duration) => new(Type.InfiniteLives) { InfiniteLivesDuration = duration };

    private Prize(Type type) => PrizeType = type;

    /// <summary>Copies what the player gets, but not where the prize came from.</summary>
    private Prize(Prize prize)
    {
        PrizeType = prize.PrizeType;
        Powerup = prize.Powerup;
        Ware = prize.Ware;
        MultiWare = prize.MultiWare;
        Lives = prize.Lives;
        InfiniteLivesDuration = prize.InfiniteLivesDuration;
        Unique = prize.Unique;
        UniqueId = prize.UniqueId;
        PrizeMaker = prize.PrizeMaker;
        ContextProviders = [.. prize.ContextProviders];
        CurrencyAmount = prize.CurrencyAmount;
        WalletItem = prize.WalletItem;
    }

    public static void SetPrizeSource(IEnumerable<Prize> prizes, string source, string sourceName)
    {
        foreach (var prize in prizes) prize.SetSource(source, sourceName);
    }

    public void SetSource(string source, string? sourceName)
    {
        PrizeSource = source;
        PrizeSourceName = sourceName;
    }

    public void AddClaimListener(ClaimListener listener) => _claimListeners.AddUnique(listener);

    public void RemoveClaimListener(ClaimListener listener) => _claimListeners.Remove(listener);

    public void TriggerClaimListeners()
    {
        foreach (var listener in _claimListeners.ToArray()) listener.OnClaim(this);
    }

    /// <summary>Whether the prize is an item that the player doesn't own yet. Always false for other kinds of prizes.</summary>
    public bool IsNewPrize(PlayerProfile player) => PrizeType switch
    {
        Type.Ware => !player.Inventory.HasWare(Ware),
        Type.MultiWare => !player.MultiWareInventory.HasMultiWare(MultiWare),
        _ => false,
    };

    public bool IsOwnedPrize(PlayerProfile player) => PrizeType == Type.Ware && player.Inventory.HasWare(Ware);

    /// <summary>Returns the reward that the player gets, or null for a powerup, which is only unlocked.</summary>
    public RewardItem? ToReward()
    {
        return PrizeType switch
        {
            Type.Currency when WalletItem != null => Make(
                WalletItem.Id == WalletConst.CoinID ? RewardItemType.Coin : RewardItemType.Gem, WalletItem.Id, WalletItem.Amount),
            // This prize was created from a reward.
            Type.Currency => RewardItem,
            Type.Ware => Make(RewardItemType.Cosmetic, Ware!.ID, amount: 1),
            Type.MultiWare => Make(RewardItemType.Boost, MultiWare.Ware!.ID, MultiWare.Amount),
            Type.Life => Make(RewardItemType.Lives, RewardItemType.Lives, Lives),
            Type.InfiniteLives => Make(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, (int)Math.Ceiling(InfiniteLivesDuration.TotalMinutes)),
            _ => null,
        };

        static RewardItem Make(string type, string id, int amount) => new(type, id, amount, RewardRarity);
    }

    /// <summary>Returns a copy without <see cref="PrizeSource"/>, <see cref="RewardItem"/> and the claim listeners.</summary>
    public Prize Clone() => new(this);

    public Prize GetNonUniqueCopy() => new(this) { Unique = false, UniqueId = null };

    public override string ToString()
    {
        var content = PrizeType switch
        {
            Type.Currency => $"{CurrencyAmount} {CurrencyAmount.Currency}",
            Type.Powerup => Powerup!.ToString(),
            Type.Ware => Ware!.ToString(),
            Type.MultiWare => MultiWare.ToString(),
            Type.Life => "Lifes",
            _ => $"{PrizeType}",
        };
        return $"Prize: {content}";
    }
}

/// <summary>A prize from a chest, with its rarity.</summary>
public sealed record RarePrize(Prize Prize, Rarity Rarity)
{
    /// <param name="rewardItem">The reward from which the prize was created. The prize will remember it.</param>
    public RarePrize(Prize prize, Rarity rarity, RewardItem rewardItem) : this(prize, rarity) => prize.RewardItem = rewardItem;

    /// <summary>Returns the gems that the player gets instead of a cosmetic they already own.</summary>
    public RarePrize CashIn(AssetRepository assets)
    {
        if (Prize.PrizeType != Prize.Type.Ware)
        {
            Log.Error("Attempt to cash in prize which is not Cosmetic.");
            return this;
        }
        var currency = assets.GetStageasset<Currency>("jewel")!;
        var gems = currency.OfAmount(Looks.CosmeticItemsConfig.Instance.Data.GetGemConversion(Prize.Ware!.ID));
        return new RarePrize(new Prize(gems), Rarity);
    }

    public override string ToString() => $"{Prize}({Rarity})";
}
