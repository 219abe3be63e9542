using Newtonsoft.Json.Linq;

namespace Varnolo.Players.OlderSave.Converters;

/// <summary>
/// Converts the first version of the older save format. Its profile refers to currencies, wares and boosts by
/// engine-specific numbers instead of IDs. Sections with an unexpected structure stay unchanged.
/// </summary>
internal sealed class Converter1 : IConverter
{
    private const string Perk = "Perk", Powerup = "Powerup";

    private static readonly string[]
        Currencies = ["jewel", "coin", "life", "birr", "online_life", "event_life"],
        BoostItems = ["boost_incinerate_item", "boost_swap_item", "boost_back_one_item"],
        Boosts = ["boost_incinerate", "boost_swap", "boost_back_one"],
        BossBoxes = ["chest_first_boss_box", "chest_second_boss_box", "chest_third_boss_box"],
        DefaultSkins =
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
        var owned = Owned.Of(profile);
        var tutored = (profile["tutoredPowerups"] as JArray)?.Select(GetReference).Where(static reference => reference != 0).ToArray();

        if (profile["currencies"] is JArray currencies)
            profile["currencies"] = new JArray(Currencies.Select((id, i) => new JObject
            {
                ["id"] = id,
                ["amount"] = GetAmount(currencies.ElementAtOrDefault(i)),
            }));
        Rewrite("equippedInventory", "inventory", ("equippedInventoryIds", new JArray()));
        Rewrite("inventory", "undiscoveredInventory", ("inventoryIds", new JArray(DefaultSkins)));
        Rewrite("undiscoveredInventory", "multiWareInventory", ("undiscoveredInventoryIds", new JArray(DefaultSkins)));
        Rewrite("multiWareInventory", "undiscoveredMultiWareInventory", ("multiWareInventoryIds", owned.Items));
        Rewrite("undiscoveredMultiWareInventory", "loadout", ("undiscoveredMultiWareInventoryIds", owned.OfBoosts(BoostItems)));
        Rewrite("loadout", "avatarView", ("loadout", new JObject
        {
            ["balls"] = new JArray(""),
            ["boosts"] = owned.Boosts == null ? [] : new JArray(Boosts.Select((id, i) => owned.Boosts[i] != 0 ? id : "")),
            ["perk"] = owned.TakeOne != 0 ? "perk_take_ball" : "",
        }));
        Rewrite(
            "avatarView", "challengeStats", ("avatarControlId", "You"), ("backdropId", "backdrop_dawn"), ("lookIndex", 0),
            ("serializableLooks", new JArray(new JObject { ["looksInventoryIds"] = new JArray(), ["traits"] = new JArray() })));
        Rewrite("tutoredPowerups", "shardsUnlocked", ("tutoredPowerups", GetTutored()));
        Rewrite(
            "gachaBoxStats", "keyHuntData", ("gachaBoxStats", new JArray(GetBoxes().Select(static id => new JObject { ["boxId"] = id, ["timesOpened"] = 1 }))));

        JArray GetBoxes()
        {
            var boxes = owned.OfBoosts(BossBoxes);
            if (owned.TakeOne != 0) boxes.AddFirst("chest_star_box_1");
            return boxes;
        }

        JArray GetTutored()
        {
            if (tutored == null || owned.Boosts == null) return [];
            var boosts = owned.OfBoosts(Boosts);
            if (Array.Exists(tutored, reference => Array.Exists(owned.Boosts, boost => boost != reference))) boosts.AddFirst("perk_take_ball");
            return boosts;
        }

        void Rewrite(string name, string expectedNext, params (string Name, JToken Value)[] sections)
        {
            if (profile.Property(name) is not { Next: JProperty follower } section || follower.Name != expectedNext) return;
            if (sections is [var (sameName, value)] && sameName == name)
            {
                section.Value = value;
                return;
            }
            foreach (var part in sections)
            {
                profile.Remove(part.Name);
                section.AddBeforeSelf(new JProperty(part.Name, part.Value));
            }
            section.Remove();
        }
    }

    private static JToken GetAmount(JToken? currency)
    {
        var value = (double?)(currency as JObject)?["value"] ?? 0;
        return value == Math.Truncate(value) && Math.Abs(value) < long.MaxValue ? (long)value : value;
    }

    private static long GetReference(JToken? token) => (long?)(token as JObject)?["m_FileID"] ?? 0;

    /// <summary>The perk and the boosts that the player owns in an old profile.</summary>
    /// <param name="Items">All of them, in the new format.</param>
    /// <param name="TakeOne">The old reference to the perk, or 0 if the player doesn't own it.</param>
    /// <param name="Boosts">The same for each of the three boosts. Null if the old inventory is empty.</param>
    private sealed record Owned(JArray Items, long TakeOne, long[]? Boosts)
    {
        public static Owned Of(JObject profile)
        {
            if (profile["multiWareInventory"]?["multiItems"] is not JArray { Count: > 0 } items) return new([], 0, null);
            var converted = new JArray();
            var boosts = new long[BoostItems.Length];
            var perk = items.FirstOrDefault(static item => (string?)item["tag"] == Perk);
            if (perk?["ware"] is JObject) converted.Add(Item("perk_take_ball_item", perk));
            foreach (var (i, item) in items.Where(static item => (string?)item["tag"] == Powerup).Take(boosts.Length).Index())
            {
                if (item["ware"] is not JObject ware) continue;
                boosts[i] = GetReference(ware);
                converted.Add(Item(BoostItems[i], item));
            }
            return new(converted, GetReference(perk?["ware"]), boosts);

            static JObject Item(string id, JToken item) => new() { ["id"] = id, ["amount"] = (int?)item["amount"] ?? 0, ["tag"] = item["tag"] };
        }

        /// <summary>Returns the names of the boosts that the player owns.</summary>
        /// <param name="names">One name for each boost.</param>
        public JArray OfBoosts(string[] names) => Boosts == null ? [] : new JArray(names.Where((_, i) => Boosts[i] != 0));
    }
}
