using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.Prizes;

/// <summary>
/// Something that a player wins. <see cref="PrizeType"/> says what it is, and which of the properties below it contains the details.
/// For <see cref="Type.Currency"/>, these may instead be in <see cref="RewardItem"/> or <see cref="WalletItem"/>.
/// </summary>
public sealed partial class Prize
{
    private const string NoSource = "Unspecified", RewardRarity = "common";

    internal static readonly TimeSpan DefaultInfiniteLives = TimeSpan.FromMinutes(30);

    /// <summary>The wallet item of a currency prize that was created from one, without a <see cref="CurrencyAmount"/>.</summary>
    private WalletItem? _walletItem;

    /// <summary>Creates an empty prize. Its type is <see cref="Type.Currency"/>, unless the initialiser sets another.</summary>
    public Prize() { }

    public Prize(CurrencyAmount amount) => CurrencyAmount = amount;

    /// <summary>Creates a prize for any item of the wallet. Its type is always <see cref="Type.Currency"/>.</summary>
    public Prize(WalletItem walletItem) => _walletItem = walletItem;

    /// <summary>Creates a prize for any reward. Its type is always <see cref="Type.Currency"/>.</summary>
    public Prize(RewardItem rewardItem) => RewardItem = rewardItem;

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
    }

    public enum Type
    {
        Currency = 0,

        /// <summary>A boost or perk that the player may use from now on. They don't get any.</summary>
        Powerup = 1,

        /// <summary>A cosmetic or another item that players can own only once.</summary>
        Ware = 2,

        /// <summary>A number of boosts or of another item that is counted.</summary>
        MultiWare = 3,
        Life = 4,
        InfiniteLives = 5,
    }

    public Type PrizeType { get; private init; }
    public CurrencyAmount CurrencyAmount { get; set; }
    public Powerup? Powerup { get; private init; }
    public Ware? Ware { get; private init; }
    public MultiWare MultiWare { get; private init; }
    public int Lives { get; private init; }
    public TimeSpan InfiniteLivesDuration { get; private init; } = DefaultInfiniteLives;

    /// <summary>What is added to the wallet when the prize is claimed, if anything.</summary>
    public WalletItem? WalletItem => PrizeType switch
    {
        Type.Currency when CurrencyAmount.Currency is { } currency =>
            new CurrencyWallet(WalletConst.ConvertToWalletConst(currency.ID), CurrencyAmount.IntValue),
        Type.Currency => _walletItem,
        // In the wallet, everything that is counted is a currency.
        Type.MultiWare => new CurrencyWallet(MultiWare.Ware!.ID, MultiWare.Amount),
        _ => null,
    };

    /// <summary>Whether players can only get the prize once. Their profile then stores the <see cref="UniqueId"/>.</summary>
    public bool Unique { get; set; }
    public string? UniqueId { get; set; }

    /// <summary>The bonus that has added this prize to those of a game, or null. Prizes of different bonuses are shown separately.</summary>
    public Source? AddedBy { get; init; }

    /// <summary>The reward from a chest or event that was turned into this prize, or null.</summary>
    public RewardItem? RewardItem { get; internal set; }

    /// <summary>How the player got the prize, for reports: the occasion and its name, for example "Chest" and "star".</summary>
    public string PrizeSource { get; private set; } = NoSource;
    public string? PrizeSourceName { get; private set; }

    public static Prize MakeLivesPrize(int amount) => new() { PrizeType = Type.Life, Lives = amount };

    public static Prize MakeInfiniteLivesPrize(TimeSpan duration) => new() { PrizeType = Type.InfiniteLives, InfiniteLivesDuration = duration };

    /// <summary>Sets <see cref="PrizeSource"/> and <see cref="PrizeSourceName"/> of all these prizes.</summary>
    public static void SetPrizeSource(IEnumerable<Prize> prizes, string source, string sourceName)
    {
        foreach (var prize in prizes) prize.SetSource(source, sourceName);
    }

    /// <summary>Sets <see cref="PrizeSource"/> and <see cref="PrizeSourceName"/>.</summary>
    public void SetSource(string source, string? sourceName)
    {
        PrizeSource = source;
        PrizeSourceName = sourceName;
    }

    /// <summary>Compares the prize with what the player owns.</summary>
    public Novelty GetNovelty(PlayerProfile player) => PrizeType switch
    {
        Type.Ware => player.Inventory.HasWare(Ware) ? Novelty.Duplicate : Novelty.New,
        Type.MultiWare => player.MultiWareInventory.HasMultiWare(MultiWare) ? Novelty.More : Novelty.New,
        _ => Novelty.More,
    };

    /// <summary>Returns the reward that the player gets, or null for a powerup, which is only unlocked.</summary>
    public RewardItem? GetRewardToGive()
    {
        return PrizeType switch
        {
            Type.Currency when WalletItem is { } item => Make(
                item.Id == WalletConst.CoinID ? RewardItemType.Coin : RewardItemType.Gem, item.Id, item.Amount),
            // Without an item for the wallet, the prize was created from a reward.
            Type.Currency => RewardItem,
            Type.Ware => Make(RewardItemType.Cosmetic, Ware!.ID, amount: 1),
            Type.MultiWare => Make(RewardItemType.Boost, MultiWare.Ware!.ID, MultiWare.Amount),
            Type.Life => Make(RewardItemType.Lives, id: RewardItemType.Lives, Lives),
            Type.InfiniteLives => Make(
                RewardItemType.InfiniteLives, id: RewardItemType.InfiniteLives, amount: (int)Math.Ceiling(InfiniteLivesDuration.TotalMinutes)),
            _ => null,
        };

        static RewardItem Make(string type, string id, int amount) => new(type, id, amount, RewardRarity);
    }

    /// <summary>
    /// Returns a prize with the same content. The claim listeners, the <see cref="RewardItem"/> and the <see cref="PrizeSource"/> aren't copied.
    /// </summary>
    public Prize Clone() => new()
    {
        PrizeType = PrizeType,
        CurrencyAmount = CurrencyAmount,
        _walletItem = _walletItem,
        Powerup = Powerup,
        Ware = Ware,
        MultiWare = MultiWare,
        Lives = Lives,
        InfiniteLivesDuration = InfiniteLivesDuration,
        Unique = Unique,
        UniqueId = UniqueId,
        AddedBy = AddedBy,
        ContextProviders = [.. ContextProviders],
    };

    /// <summary>Returns a copy that players can get several times.</summary>
    public Prize GetNonUniqueCopy()
    {
        var copy = Clone();
        copy.Unique = false;
        copy.UniqueId = null;
        return copy;
    }

    public override string ToString()
    {
        var content = PrizeType switch
        {
            Type.Currency => $"{CurrencyAmount} {CurrencyAmount.Currency}",
            Type.Powerup => Powerup!.ToString(),
            Type.Ware => Ware!.ToString(),
            Type.MultiWare => MultiWare.ToString(),
            Type.Life => "Lives",
            _ => $"{PrizeType}",
        };
        return $"Prize: {content}";
    }
}
