/*
 * Turns the parameters of levels into the tables that describe opponents: their skill, looks,
 * boosts and playing styles. The Process methods propose a name for a level's row, hand it to
 * TableRows and return the resulting ID, with which other rows can refer to it. For example,
 * ProcessAIDifficulty needs the ID that ProcessLegacySkillDifficulty returned. The converters with
 * a TableRows field collect rows across calls, so call their Write methods after the last level.
 * The playing styles are a fixed list that doesn't depend on levels.
 */
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Loadouts;

namespace Levels.Converters;

/// <summary>Writes the table that defines when opponents use boosts, and how they respond to a lead.</summary>
sealed class LegacySkillDifficultyConfigConverter
{
    private readonly TableRows<LegacySkillDifficultyFilterConfigItem> _skills = new();

    /// <summary>
    /// The proposed name counts the rows so far, so the first one is skill001. Values that the
    /// level leaves out become 9, -25 and 0. With a bonus of 0, reaching the loss threshold adds
    /// nothing.
    /// </summary>
    public string ProcessLegacySkillDifficulty(LevelParameters level) => _skills.Add(level.Level, $"skill{_skills.Rows.Count + 1:000}", (id, name) => new()
    {
        Id = id,
        SkillDifficultyId = name,
        BoostThreshold = level.PowerupsStoreCountDifferenceThreshold ?? 9,
        LossThreshold = level.LossDifficultyRampUpThreshold ?? -25,
        LossDifficultyBonus = level.LossDifficultyRampUpAmount ?? 0,
    });

    public TableFile WriteLegacySkillDifficultyConfig() => _skills.Write("LevelParameters/LegacySkillDifficultyConfig", "legacySkillDifficulties");
}

/// <summary>Writes the table that defines how well opponents play.</summary>
sealed class AIDifficultyConfigConverter
{
    /// <summary>From this level on, opponents no longer choose at random among the moves that their skill allows.</summary>
    private const int FirstLevelWithoutChance = 10;

    private readonly TableRows<AIDifficultyConfigItem> _difficulties = new();

    /// <summary>
    /// A search depth that is missing or below 1 is written as null, so no override is stored.
    /// Level 9 still gets the random filter, and level 10 doesn't. A level without a number is
    /// named aiLevel000 but gets no random filter either, because comparing null with a number is
    /// false.
    /// </summary>
    public string ProcessAIDifficulty(LevelParameters level, string skillDifficultyId) => _difficulties.Add(level.Level, $"aiLevel{level.Level ?? 0:000}", (id, name) => new()
    {
        Id = id,
        DifficultyId = name,
        SearchDepthOverride = level.SearchDepth >= 1 ? level.SearchDepth : null,
        MinBotDifficulty = level.MinBotDifficulty ?? 0,
        MaxBotDifficulty = level.MaxBotDifficulty ?? 100,
        DifficultyOverrides = [.. (level.DifficultyOverrides ?? []).Select(static easier => new DifficultyOverrideData
        {
            LossCountThreshold = easier.LossCountThreshold,
            MinBotDifficulty = easier.MinBotDifficulty,
            MaxBotDifficulty = easier.MaxBotDifficulty,
        })],
        KeepPlayingDifficultyDecrease = level.KeepPlayingDifficultyReduce ?? 0,
        BoostUsageDifficultyDecrease = level.BoostUsageDifficultyReduce ?? 0,
        LegacySkillDifficultyId = skillDifficultyId,
        Filters = level.Level < FirstLevelWithoutChance
            ? [MoveFilterType.LegacySkillDifficulty, MoveFilterType.Random]
            : [MoveFilterType.LegacySkillDifficulty],
    });

    public TableFile WriteAIDifficultyConfig() => _difficulties.Write("LevelParameters/AIDifficultyConfig", "aiDifficulties");
}

/// <summary>Writes the table of playing styles.</summary>
static class BotProfileConfigConverter
{
    /// <summary>
    /// ConvertBotProfiles has a row with this same constant as its ID. Keep that row, or the
    /// returned ID would refer to nothing in the table.
    /// </summary>
    public static string GetLegacyBotProfileId() => BotProfileNames.LegacyBot;

    public static List<BotProfileConfigItem> ConvertBotProfiles() =>
    [
        Style(BotProfileNames.PacifistBot, win: -100, extraMove: -.5f, capture: -.5f, store: -1, boost: -.2f, depth: 1),
        Style("minimalistBot", win: .2f, extraMove: -5, capture: -5, store: 2, boost: -10, depth: 0),
        Style("opportunistBot", win: .5f, extraMove: 5, capture: 4, store: .5f, boost: -2, depth: 2),
        Style("aggressorBot", win: 10, extraMove: 3, capture: 2, store: 1, boost: 1, depth: 3),
        Style("easyBot", win: 1, extraMove: 0, capture: 0, store: 1, boost: -1, depth: 0),
        Style("mediumBot", win: 2, extraMove: 1, capture: 1, store: 2, boost: 1, depth: 2),
        Style("hardBot", win: 3, extraMove: 3, capture: 3, store: 2, boost: 2, depth: 4),
        Style("boostLoverBot", win: 1, extraMove: .5f, capture: .5f, store: 1, boost: 10, depth: 2),
        Style("chaserBot", win: 100, extraMove: 12, capture: -2, store: .2f, boost: 0, depth: 1),
        Style("raiderBot", win: 100, extraMove: -1, capture: 12, store: 1, boost: 0, depth: 1),
        Style("carefulBot", win: 100, extraMove: -10, capture: 8, store: 3, boost: 0, depth: 2),
        Style(BotProfileNames.LegacyBot, win: 100, extraMove: 1, capture: 2, store: 2, boost: 0, depth: 1),
    ];

    public static TableFile WriteBotProfileConfig() => TableFile.Of("LevelParameters/BotProfileConfig", "botProfiles", ConvertBotProfiles());

    /// <summary>
    /// The name becomes both the row's ID and the profile's ID, so renaming a style also breaks
    /// references to its old name.
    /// </summary>
    private static BotProfileConfigItem Style(string name, float win, float extraMove, float capture, float store, float boost, int depth) => new()
    {
        Id = name,
        ProfileId = name,
        Heuristics = new() { WinWeight = win, ExtraMoveWeight = extraMove, CaptureWeight = capture, StoreValueWeight = store, BoostWeight = boost },
        SearchDepth = depth,
    };
}

/// <summary>Writes the table that defines what opponents look like.</summary>
sealed class CharacterConfigConverter
{
    private readonly TableRows<CharacterConfigItem> _characters = new();
    /// <summary>
    /// The last number used for each prefix that DetermineGender returns. A missing prefix counts
    /// as 0, so its first character gets 001.
    /// </summary>
    private readonly Dictionary<string, int> _countsByGender = [];

    /// <summary>Adds a named character in their own clothes and returns their ID.</summary>
    public string AddPortrait(string characterId)
    {
        // Several levels can share a portrait, so a repeated call returns the ID without adding a
        // second row.
        if (_characters.Rows.Exists(row => row.CharacterId == characterId)) return characterId;
        // The ID must belong to a member of the cast, because the result is used without a null
        // check.
        var outfit = Cast.Find(characterId)!.Outfit;
        // Goes straight into Rows, so the row keeps exactly the given ID. Portraits leave
        // _countsByGender alone and so don't use up numbers of the generated names.
        _characters.Rows.Add(new CharacterConfigItem
        {
            Id = characterId,
            CharacterId = characterId,
            Wares = [.. outfit.Pieces],
            Traits = [.. outfit.Traits.Select(static trait => new TraitData(trait.Name, trait.ToHex()))],
        });
        return characterId;
    }

    /// <summary>Returns the character's ID, or an empty string if the level doesn't define its opponent's looks.</summary>
    public string ProcessCharacter(LevelParameters level)
    {
        // Null and empty lists both count as undefined. Either clothes or traits alone are enough
        // to get a row.
        if (level is { Wares: not { Count: > 0 }, Traits: not { Count: > 0 } }) return "";

        // The order of clothes and traits doesn't change how a character looks.
        List<string> wares = [.. (level.Wares ?? []).Where(static ware => ware != "").Order(StringComparer.Ordinal)];
        // Sorted by name, so levels that list the same traits in a different order produce equal
        // lists. Traits without a name are dropped.
        List<TraitData> traits =
        [
            .. (level.Traits ?? []).Where(static trait => !string.IsNullOrEmpty(trait.Name)).OrderBy(static trait => trait.Name, StringComparer.Ordinal),
        ];
        var gender = DetermineGender(wares);
        var rowsBefore = _characters.Rows.Count;
        var number = _countsByGender.GetValueOrDefault(gender) + 1;
        var characterId = _characters.Add(
            level.Level, $"{gender}{number:000}", (id, name) => new() { Id = id, CharacterId = name, Wares = wares, Traits = traits });
        // Add doesn't have to append a row. The number is used up only if it did: after female001,
        // a level that adds no row leaves female002 free for the next one.
        if (_characters.Rows.Count > rowsBefore) _countsByGender[gender] = number;
        return characterId;
    }

    public TableFile WriteCharacterConfig() => _characters.Write("LevelParameters/CharacterConfig", "characters");

    /// <summary>
    /// An adult skin decides first, whatever the other clothes say: a male skin with a female hat
    /// gives "male". Without such a skin, the clothes decide together, and "character" is the
    /// result if they point to both or to neither.
    /// </summary>
    private static string DetermineGender(List<string> wares)
    {
        if (wares.Exists(static ware => ware.Contains("skin_adult_female"))) return "female";
        if (wares.Exists(static ware => ware.Contains("skin_adult_male"))) return "male";
        var hasFemale = wares.Exists(static ware => ware.Contains("female"));
        // "female" contains "male", so without the second condition women's clothes would count as
        // both.
        var hasMale = wares.Exists(static ware => ware.Contains("male") && !ware.Contains("female"));
        if (hasFemale == hasMale) return "character";
        return hasFemale ? "female" : "male";
    }
}

/// <summary>Writes the table of opponents' boosts and perks.</summary>
sealed class LoadoutConfigConverter
{
    private const string NoLoadout = "noLoadout";

    private readonly TableRows<LoadoutConfigItem> _loadouts = new();

    /// <summary>
    /// Adds the row without boosts and perk up front, so the table has it even if no level defines
    /// a loadout.
    /// </summary>
    public LoadoutConfigConverter() => _loadouts.Add(0, NoLoadout, static (id, name) => new() { Id = id, LoadoutId = name, Boosts = [], Perk = "" });

    /// <summary>Returns the loadout's ID, or an empty string if the level doesn't define one.</summary>
    public string ProcessLoadout(LevelParameters level)
    {
        if (level.LoadoutData is not { } loadout) return "";
        // The order of the boosts doesn't matter.
        var boosts = (loadout.Boosts ?? []).OrderBy(static boost => boost.Id, StringComparer.Ordinal).ToList();
        var perk = loadout.Perk ?? "";
        // The name is built from the sorted boosts, so their order in the level doesn't affect it.
        // It tells only whether there is a perk, not which one.
        return _loadouts.Add(level.Level, GetName(boosts, hasPerk: perk != ""), (id, name) => new() { Id = id, LoadoutId = name, Boosts = boosts, Perk = perk });
    }

    /// <summary>Returns a name that lists the boosts, such as "bac2incperk".</summary>
    private static string GetName(List<BoostData> boosts, bool hasPerk)
    {
        if (boosts.Count == 0) return hasPerk ? "perkOnlyLoadout" : "emptyLoadout";
        var name = "";
        // Groups keep the order of the sorted list. Two boost_back_one, one boost_incinerate and a
        // perk give "bac2", then "inc", then "perk".
        foreach (var group in boosts.GroupBy(static boost => boost.Id))
        {
            // Separate entries for the same boost are added up, so two entries of one each also
            // give "bac2". A count of 1 isn't written.
            var count = group.Sum(static boost => boost.Count);
            name += GetBoostShortName(group.Key);
            if (count > 1) name += count;
        }
        return hasPerk ? name + "perk" : name;
    }

    public TableFile WriteLoadoutConfig() => _loadouts.Write("LevelParameters/LoadoutConfig", "loadouts");

    /// <summary>
    /// The listed boosts need their own cases, because their first three letters are all "boo".
    /// Other IDs are cut to three letters, and Math.Min keeps shorter ones from throwing.
    /// </summary>
    private static string GetBoostShortName(string boost) => boost switch
    {
        "boost_incinerate" => "inc",
        "boost_back_one" => "bac",
        "boost_swap" => "swa",
        _ => boost[..Math.Min(3, boost.Length)].ToLowerInvariant(),
    };
}
