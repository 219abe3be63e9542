using Newtonsoft.Json.Linq;

namespace Varnolo.Players.OlderSave.Converters;

/// <summary>
/// Converts the first version of the older save format. Its profile refers to currencies, wares and boosts by
/// engine-specific numbers instead of IDs. Sections with an unexpected structure stay unchanged.
/// </summary>
internal sealed class Converter1 : IConverter
{
    /// <summary>A boost or perk, by its IDs in the new format.</summary>
    /// <param name="Box">The chest that contained the powerup. Players who own the powerup have opened it.</param>
    private sealed record Powerup(string Id, string Item, string Box);

    private static readonly Powerup Perk = new("perk_take_ball", "perk_take_ball_item", "chest_star_box_1");

    /// <summary>In the order in which old profiles list them.</summary>
    private static readonly Powerup[] Boosts =
    [
        new("boost_incinerate", "boost_incinerate_item", "chest_first_boss_box"),
        new("boost_swap", "boost_swap_item", "chest_second_boss_box"),
        new("boost_back_one", "boost_back_one_item", "chest_third_boss_box"),
    ];

    /// <summary>In the order in which old profiles list them.</summary>
    private static readonly string[] CurrencyIds = ["jewel", "coin", "life", "birr", "online_life", "event_life"];

    private static readonly string[] DefaultSkins =
    [
        "skin_adult_male", "skin_adult_female", "skin_tshirt", "skin_cardigan", "skin_open_shirt", "skin_male_short_lashes", "skin_female_short_lashes",
        "skin_traditional_eyes", "skin_fierce_mustache", "skin_color_rimmed", "skin_simple_short", "skin_long_back", "skin_spiky_boy", "skin_short_proper",
        "skin_afro_pigtail", "skin_normal_blushed", "skin_small_female", "skin_male_mouth", "skin_male_puter", "skin_big_female", "skin_stubble",
    ];

    public bool Viable(OldSave save) => save.Version < 1 && save.Profile.Descendants()
        .Any(static token => token is JProperty { Name: "currency", Value: JObject { First: JProperty { Name: "m_FileID" } } });

    public void Convert(OldSave save)
    {
        var profile = save.Profile;
        // Read these sections first, because they are about to be replaced.
        var inventory = new OldInventory(profile);
        var learned = GetLearnedPowerups(profile, inventory);

        if (profile["currencies"] is JArray currencies) profile["currencies"] = ConvertCurrencies(currencies);
        // Old profiles have these sections in this order. Replace the first one first: each is only recognised while the next one still has its old name.
        Replace(profile, "equippedInventory", followedBy: "inventory", new JProperty("equippedInventoryIds", new JArray()));
        Replace(profile, "inventory", followedBy: "undiscoveredInventory", new JProperty("inventoryIds", new JArray(DefaultSkins)));
        Replace(profile, "undiscoveredInventory", followedBy: "multiWareInventory", new JProperty("undiscoveredInventoryIds", new JArray(DefaultSkins)));
        Replace(profile, "multiWareInventory", followedBy: "undiscoveredMultiWareInventory", new JProperty("multiWareInventoryIds", inventory.Items));
        Replace(
            profile, "undiscoveredMultiWareInventory", followedBy: "loadout",
            new JProperty("undiscoveredMultiWareInventoryIds", new JArray(inventory.OwnedBoosts.Select(static boost => boost.Item))));
        Replace(profile, "loadout", followedBy: "avatarView", new JProperty("loadout", CreateLoadout(inventory)));
        Replace(
            profile, "avatarView", followedBy: "challengeStats",
            new JProperty("avatarControlId", "You"),
            new JProperty("backdropId", "backdrop_dawn"),
            new JProperty("lookIndex", 0),
            new JProperty("serializableLooks", new JArray(new JObject { ["looksInventoryIds"] = new JArray(), ["traits"] = new JArray() })));
        Replace(
            profile, "tutoredPowerups", followedBy: "shardsUnlocked",
            new JProperty("tutoredPowerups", new JArray(learned.Select(static powerup => powerup.Id))));
        Replace(
            profile, "gachaBoxStats", followedBy: "keyHuntData",
            new JProperty(
                "gachaBoxStats", new JArray(inventory.OwnedPowerups.Select(static powerup => new JObject { ["boxId"] = powerup.Box, ["timesOpened"] = 1 }))));
    }

    /// <summary>Replaces a section of the profile with new ones.</summary>
    /// <param name="followedBy">The section that follows in every old profile. If another one does, the structure is unknown, and nothing is replaced.</param>
    private static void Replace(JObject profile, string name, string followedBy, params JProperty[] newSections)
    {
        if (profile.Property(name) is not { Next: JProperty nextSection } section || nextSection.Name != followedBy) return;
        section.Remove();
        foreach (var newSection in newSections)
        {
            profile.Remove(newSection.Name);
            nextSection.AddBeforeSelf(newSection);
        }
    }

    private static JArray ConvertCurrencies(JArray oldCurrencies) => new(CurrencyIds.Select((id, i) => new JObject
    {
        ["id"] = id,
        ["amount"] = GetAmount(oldCurrencies.ElementAtOrDefault(i)),
    }));

    private static JToken GetAmount(JToken? currency)
    {
        var value = (double?)(currency as JObject)?["value"] ?? 0;
        var isWhole = value == Math.Truncate(value) && Math.Abs(value) < long.MaxValue;
        if (isWhole) return (long)value;
        return value;
    }

    /// <summary>Equips all boosts that the player owns, each in its own slot, and the perk.</summary>
    private static JObject CreateLoadout(OldInventory inventory) => new()
    {
        ["balls"] = new JArray(""),
        ["boosts"] = inventory.IsEmpty ? [] : new JArray(Boosts.Select(boost => inventory.OwnedBoosts.Contains(boost) ? boost.Id : "")),
        ["perk"] = inventory.HasPerk ? Perk.Id : "",
    };

    /// <summary>Returns the powerups that the player has learnt to use: all boosts that they own, and usually the perk.</summary>
    private static List<Powerup> GetLearnedPowerups(JObject profile, OldInventory inventory)
    {
        if (profile["tutoredPowerups"] is not JArray tutored || inventory.IsEmpty) return [];
        var hasLearnedPerk = tutored.Select(GetReference).Any(MayBePerk);
        return hasLearnedPerk ? [Perk, .. inventory.OwnedBoosts] : [.. inventory.OwnedBoosts];

        // The perk's reference isn't known, so this accepts any except one that all boosts share.
        bool MayBePerk(long reference) => reference != 0 && !inventory.IsSharedByAllBoosts(reference);
    }

    /// <summary>Returns the number by which an old profile refers to an object, or 0 for none. Several objects can have the same number.</summary>
    private static long GetReference(JToken? token) => (long?)(token as JObject)?["m_FileID"] ?? 0;

    /// <summary>The perk and the boosts in an old profile.</summary>
    private sealed class OldInventory
    {
        private const string PerkTag = "Perk", BoostTag = "Powerup";

        /// <summary>The reference to each boost, or 0 if the player doesn't own it.</summary>
        private readonly long[] _boostReferences = new long[Boosts.Length];

        public OldInventory(JObject profile)
        {
            var items = profile["multiWareInventory"]?["multiItems"] as JArray ?? [];
            IsEmpty = items.Count == 0;
            var perk = items.FirstOrDefault(static item => (string?)item["tag"] == PerkTag);
            if (perk?["ware"] is JObject perkWare)
            {
                HasPerk = GetReference(perkWare) != 0;
                Add(Perk, perk);
            }
            foreach (var (i, item) in items.Where(static item => (string?)item["tag"] == BoostTag).Take(Boosts.Length).Index())
            {
                if (item["ware"] is not JObject boostWare) continue;
                _boostReferences[i] = GetReference(boostWare);
                Add(Boosts[i], item);
            }
        }

        public bool IsEmpty { get; }
        public bool HasPerk { get; }

        /// <summary>All items in the new format.</summary>
        public JArray Items { get; } = [];

        public IEnumerable<Powerup> OwnedBoosts => Boosts.Where((_, i) => _boostReferences[i] != 0);
        public IEnumerable<Powerup> OwnedPowerups => HasPerk ? OwnedBoosts.Prepend(Perk) : OwnedBoosts;

        /// <summary>Whether all three boosts have this reference.</summary>
        public bool IsSharedByAllBoosts(long reference) => Array.TrueForAll(_boostReferences, boost => boost == reference);

        private void Add(Powerup powerup, JToken item) =>
            Items.Add(new JObject { ["id"] = powerup.Item, ["amount"] = (int?)item["amount"] ?? 0, ["tag"] = item["tag"] });
    }
}
