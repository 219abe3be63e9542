using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Chests;

/// <summary>A chest and the prizes drawn from it.</summary>
public sealed record ChestDrawResult(Chest Chest, IReadOnlyList<RarePrize> RarePrizes);

/// <summary>Draws the contents of chests: as rewards, which can be saved and sold, and as prizes to be shown.</summary>
public sealed partial class ChestUnpacker() : BaseService(autoInitialize: false)
{
    /// <summary>The group of all cosmetics that can be bought.</summary>
    public const string SoldCosmetics = "chest_small";

    /// <summary>The number of gems that replace each boost until the player has unlocked a boost.</summary>
    private const int GemsPerBoost = 10;

    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial ILevelsConfigProvider Levels { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private AssetRepository Assets => AssetLoader.Resource ?? throw new InvalidOperationException("[ChestUnpacker] The game's items have not been loaded yet");

    /// <summary>The boosts that this player can draw now. Excludes boosts with limited uses, and those that this version of the game doesn't support.</summary>
    internal string[] AvailableBoosts =>
    [
        .. PowerUps.PowerUps.Where(boost => boost.MinLevel <= PlayerState.NextLevel && boost.UsesPerLevel == 0 && BoostKind.Find(boost.Id) != null)
            .Select(static boost => boost.Id),
    ];

    /// <summary>Whether the player can get the boosts that the chest promises.</summary>
    public bool HasBoostsFor(Chest chest) => chest.MaxRandomBoosts == 0 || chest.BoostTypeOverride.Length > 0 || AvailableBoosts.Length > 0;

    /// <summary>
    /// Adapts the chest to the player: until they unlock boosts, it contains more gems instead. Use the returned chest to preview and to draw the contents.
    /// </summary>
    public Chest AdaptToPlayer(Chest chest) => HasBoostsFor(chest) ? chest : chest with
    {
        MinJewels = chest.MinJewels + GemsPerBoost * chest.MinRandomBoosts,
        MaxJewels = Math.Max(chest.MinJewels, chest.MaxJewels) + GemsPerBoost * chest.MaxRandomBoosts,
        MinRandomBoosts = 0,
        MaxRandomBoosts = 0,
    };

    /// <summary>Adds the boss's own cosmetic to the chest, unless the player has it.</summary>
    public Chest WithBossCosmetic(string bossId, Chest chest)
    {
        var isOwned = GetMissingCosmetics([BossGroup(bossId)]).Count == 0;
        return isOwned ? chest : chest with { CosmeticChance = 100, CosmeticQuantity = 1, CosmeticGroups = [BossGroup(bossId)] };
    }

    public static string BossGroup(string bossId) => $"boss_{bossId}";

    /// <summary>The cosmetics that players win from bosses, by id, each with the first level of its boss.</summary>
    public IReadOnlyDictionary<string, int> BossCosmetics => field ??= FindBossCosmetics();

    /// <summary>Silently grants the cosmetics of bosses that the player beat before those cosmetics existed.</summary>
    public void GrantMissedBossCosmetics()
    {
        var inventory = CharacterManager.Player.Inventory;
        foreach (var (id, bossLevel) in BossCosmetics)
            if (PlayerState.HasWon(bossLevel) && Assets.GetStageasset<Ware>(id) is { } ware && !inventory.HasWare(ware)) inventory.AddWare(ware);
    }

    /// <summary>The cosmetics in these groups that the player doesn't own.</summary>
    public List<CosmeticItem> GetMissingCosmetics(IEnumerable<string> groups) =>
        GetCosmetics(groups).FindAll(item => !CharacterManager.Player.Inventory.HasWare(Assets.GetStageasset<Ware>(item.ItemId)));

    /// <summary>
    /// The cosmetics in these groups that can be granted: those the player doesn't own or, if they own them all, every one. Duplicates become gems.
    /// </summary>
    public List<CosmeticItem> GetCosmeticsToGive(IEnumerable<string> groups)
    {
        var missing = GetMissingCosmetics(groups);
        return missing.Count > 0 ? missing : GetCosmetics(groups);
    }

    /// <summary>Draws the contents of a chest that was bought. Only chests that were won can contain perks.</summary>
    public List<RewardItem> DrawBoughtRewards(Chest chest)
    {
        var rewards = new List<RewardItem>();
        if (chest.MaxJewels > 0) rewards.Add(new(RewardItemType.Gem, WalletConst.GemID, DrawCurrency(chest.MinJewels, chest.MaxJewels), "common"));
        if (chest.MaxCoins > 0) rewards.Add(new(RewardItemType.Coin, WalletConst.CoinID, DrawCurrency(chest.MinCoins, chest.MaxCoins), "common"));
        if (chest.MaxRandomBoosts > 0 && DrawBoost(chest) is { } boost) rewards.Add(boost);
        // Lives have no ID of their own, so their type is used twice.
        if (chest.MaxLives > 0) rewards.Add(new(RewardItemType.Lives, RewardItemType.Lives, Draws.Between(chest.MinLives, chest.MaxLives), "uncommon"));
        if (chest.MaxUnlimitedLivesMinutes > 0)
            rewards.Add(new(
                RewardItemType.InfiniteLives,
                RewardItemType.InfiniteLives,
                Draws.Between(chest.MinUnlimitedLivesMinutes, chest.MaxUnlimitedLivesMinutes),
                "epic"));
        rewards.RemoveAll(static reward => reward.Amount <= 0);
        rewards.AddRange(DrawCosmetics(chest));
        return rewards;
    }

    /// <summary>Draws the contents of a chest that was won.</summary>
    public List<RewardItem> DrawWonRewards(Chest chest)
    {
        var rewards = DrawBoughtRewards(chest);
        if (DrawsPerk(chest)) rewards.Add(new RewardItem(RewardItemType.Boost, BoostKind.Perk.WareId, amount: 1, "epic"));
        return rewards;
    }

    /// <summary>Packs rewards that were bought or drawn earlier into a chest, so that they can be shown as its contents.</summary>
    public ChestDrawResult Pack(Chest chest, RewardData? rewardData)
    {
        if (rewardData is not { RewardItems.Count: > 0 }) throw new InvalidOperationException("[Chest] No RewardItems found");
        return new ChestDrawResult(chest, [.. ToPrizes(source: null, rewardData.RewardItems)]);
    }

    /// <summary>Converts rewards to prizes.</summary>
    /// <param name="source">The chest to record as the prizes' source, or null for none.</param>
    internal IEnumerable<RarePrize> ToPrizes(Chest? source, IEnumerable<RewardItem> rewards)
    {
        foreach (var reward in rewards)
        {
            if (GetPrize(reward) is not { } prize) continue;
            if (source != null) prize.SetSource("Chest", source.Name);
            yield return new(prize, Rarities.FromString(reward.Rarity), reward);
        }
    }

    protected override Task OnInitialize() => Task.WhenAll(
        PowerUps.Initialize(), Cosmetics.Initialize(), Levels.Initialize(), AssetLoader.Initialize(), PlayerState.Initialize(), CharacterManager.Initialize());

    private Dictionary<string, int> FindBossCosmetics()
    {
        var firstLevelsByCosmetic = new Dictionary<string, int>();
        var levelsByBoss = Levels.GetAllLevels().Where(static level => !string.IsNullOrEmpty(level.BossId)).GroupBy(static level => level.BossId!);
        foreach (var levels in levelsByBoss)
        {
            var bossId = levels.Key;
            var firstLevel = levels.Min(static level => level.Level ?? 0);
            foreach (var cosmetic in Cosmetics.GetCosmeticsByGroups([BossGroup(bossId)])) firstLevelsByCosmetic.Add(cosmetic.ItemId!, firstLevel);
        }
        return firstLevelsByCosmetic;
    }

    /// <summary>The cosmetics in these groups that this version of the game has.</summary>
    private List<CosmeticItem> GetCosmetics(IEnumerable<string> groups) =>
        Cosmetics.GetCosmeticsByGroups(groups).FindAll(item => Assets.GetStageasset<Ware>(item.ItemId) != null);

    private static int DrawCurrency(int minimum, int maximum) => Random.Range(minimum, Math.Max(minimum, maximum) + 1);

    private Prize? GetPrize(RewardItem reward)
    {
        switch (reward.RewardItemType)
        {
            case RewardItemType.Gem: return new(Assets.GetStageasset<Currency>("jewel")!.OfAmount(reward.Amount));
            case RewardItemType.Coin: return new(Assets.GetStageasset<Currency>("coin")!.OfAmount(reward.Amount));
            case RewardItemType.Lives: return Prize.MakeLivesPrize(reward.Amount);
            case RewardItemType.InfiniteLives: return Prize.MakeInfiniteLivesPrize(TimeSpan.FromMinutes(reward.Amount));
            case RewardItemType.Boost when Assets.GetStageasset<Ware>(reward.Id) is { } boost: return new(boost.OfAmount(reward.Amount));
            case RewardItemType.Cosmetic when Assets.GetStageasset<Ware>(reward.Id) is { } cosmetic: return new(cosmetic);
            case RewardItemType.Boost or RewardItemType.Cosmetic:
                Log.Error($"[ChestUnpacker] Unknown item {reward.Id}");
                return null;
            default: return null;
        }
    }

    /// <summary>Draws one type of boost and its number. Returns null if the player hasn't unlocked any boosts.</summary>
    private RewardItem? DrawBoost(Chest chest)
    {
        string[] candidates = string.IsNullOrWhiteSpace(chest.BoostTypeOverride) ? AvailableBoosts : [chest.BoostTypeOverride];
        if (candidates.Length == 0)
        {
            Log.Warning("[ChestUnpacker] No Available Boosts to Reward");
            return null;
        }
        var boost = candidates[Random.Range(0, candidates.Length)];
        var amount = Draws.Between(chest.MinRandomBoosts, chest.MaxRandomBoosts);
        return new(RewardItemType.Boost, BoostKind.WareIdOf(boost), amount, "uncommon");
    }

    // The number drawn is from 1 to 99. At a chance of 30 %, chests contain cosmetics if it's below 30 (29 of 99 chests), but a perk even if it's exactly 30.
    // Don't correct this: it would change the odds of all chests.
    private static bool DrawsCosmetics(Chest chest) => chest.CosmeticChance > 0 && Draws.Percent() < chest.CosmeticChance;

    private static bool DrawsPerk(Chest chest) => chest.PerkShardChance > 0 && Draws.Percent() <= chest.PerkShardChance;

    private IEnumerable<RewardItem> DrawCosmetics(Chest chest)
    {
        if (!DrawsCosmetics(chest)) yield break;
        // Don't draw duplicates while there are cosmetics that the player doesn't own.
        var missing = GetMissingCosmetics(chest.CosmeticGroups);
        for (var i = 0; i < chest.CosmeticQuantity; i++)
        {
            var candidates = missing.Count > 0 ? missing : GetCosmetics(chest.CosmeticGroups);
            if (Draws.ByWeight(candidates, static item => item.ChanceWeight ?? 0) is not { } item) continue;
            missing.Remove(item);
            yield return new(RewardItemType.Cosmetic, item.ItemId!, 1, item.RarityLabel!);
        }
    }
}
