/*
 * Turns the tuned levels into the tables that Program writes or checks. Create joins each level
 * with its strength in a LevelParameters row, and Convert passes these rows through one converter
 * per table. The converters return ids, which tie the tables together: a level refers to its
 * match, character and loadout, and the match refers to its modifier, board layouts and
 * difficulty. They gather entries while the levels go by, so their tables may be requested only
 * after the last level.
 */
using Levels.Converters;
using Levels.Journey;
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Loadouts;

namespace Levels;

/// <summary>Converts the levels to the tables that ship with the game.</summary>
static class LevelTables
{
    /// <summary>
    /// Ids for the letters in Level.Boosts. CreateLoadout looks letters up with the indexer, so a
    /// letter without an entry here throws and stops the whole conversion. T is a perk and takes
    /// another path than the three boosts.
    /// </summary>
    private static readonly Dictionary<char, string> Boosts = new()
    {
        ['B'] = "boost_incinerate",
        ['S'] = "boost_swap",
        ['P'] = "boost_back_one",
        ['T'] = "perk_take_ball",
    };

    /// <summary>
    /// A level without a tuned strength still gets a row, with Strength.Usual: depth 1, skill from
    /// 60 to 100, and the player begins in 60 percent of the rounds unless the level sets Starts.
    /// </summary>
    public static List<TableFile> Create(IReadOnlyDictionary<int, Strength> strengths) =>
        Convert([.. Itinerary.Tune(strengths).Select(level => ToRow(level, strengths.GetValueOrDefault(level.Number, Strength.Usual)))]);

    /// <summary>Returns the table that has one row per level, and all tables derived from it.</summary>
    public static List<TableFile> Convert(List<LevelParameters> levels)
    {
        // The path is relative, so this throws unless the working directory is the repository's
        // root. The hints are input for the modifiers and must be read before that converter is
        // created.
        var hints = JsonConvert.DeserializeObject<HintMoveConfigData>(File.ReadAllText("src/Varnolo/Resources/Data/HintMove.json"))!.Levels;
        // Each converter serves all levels of this call, because the table it returns at the end
        // has to cover every id it has handed out in the loop.
        var matches = new MatchConfigConverter();
        var modifiers = new MatchModifierConfigConverter(hints);
        var layouts = new BoardLayoutConfigConverter();
        var skills = new LegacySkillDifficultyConfigConverter();
        var difficulties = new AIDifficultyConfigConverter();
        var characters = new CharacterConfigConverter();
        var loadouts = new LoadoutConfigConverter();
        List<LevelConfigItem> rows = [];
        foreach (var level in levels)
        {
            var character = characters.ProcessCharacter(level);
            // An empty id means that the level brings no character of its own. Ordinary levels
            // then get a portrait chosen by their number, while a boss level keeps the empty id
            // and is known by its BossId.
            if (character == "" && level.BossId == null) character = characters.AddPortrait(Faces.GetFace(level.Level ?? 0));
            // The next calls only collect the ids that ProcessMatch needs below, so they must all
            // come before the row is added.
            var modifierId = modifiers.ProcessMatchModifier(level);
            var layoutId = layouts.ProcessBoardLayout(level);
            var skillId = skills.ProcessLegacySkillDifficulty(level);
            // The difficulty refers to the skill entry, so the skill has to be processed first.
            var difficultyId = difficulties.ProcessAIDifficulty(level, skillId);
            // Boards of earlier rounds go through the same converter as the main board, so their
            // ids point into the same layout table. ToRow leaves EarlierBoards null for a level
            // that has none.
            var earlierLayoutIds = layouts.ProcessEarlierBoards(level);
            // ToRow leaves BotProfileId null for the legacy bot, and the fallback here puts in
            // that profile's id, so the row names a profile in either case.
            rows.Add(new LevelConfigItem
            {
                Id = level.Level,
                Level = level.Level,
                MatchId = matches.ProcessMatch(level, modifierId, layoutId, difficultyId, earlierLayoutIds),
                CharacterId = character,
                BotProfileId = level.BotProfileId ?? BotProfileConfigConverter.GetLegacyBotProfileId(),
                LoadoutId = loadouts.ProcessLoadout(level),
                Backdrop = level.Backdrop,
                BossId = level.BossId,
                Chapter = level.Chapter,
            });
        }
        // Collection expressions are evaluated in order and after the loop, when the converters
        // have seen every level. The first table holds the incoming rows unchanged, the others
        // what was derived from them.
        return
        [
            TableFile.Of("LevelParameters", "levelParameters", levels), TableFile.Of("LevelParameters/LevelsConfig", "levels", rows),
            matches.WriteMatchConfig(), modifiers.WriteMatchModifierConfig(), layouts.WriteBoardLayoutConfig(),
            skills.WriteLegacySkillDifficultyConfig(), difficulties.WriteAIDifficultyConfig(), BotProfileConfigConverter.WriteBotProfileConfig(),
            characters.WriteCharacterConfig(), loadouts.WriteLoadoutConfig(),
        ];
    }

    /// <summary>
    /// Fills one row from a level that Itinerary.Tune has already handled; the strength's Lead,
    /// Board and Borrowed aren't read here. Starts is a fraction but PlayerStarts a percentage, so
    /// 60 becomes 0.6, and a Starts of 0 still wins over it because only null falls back. Empty
    /// stores, boosts and boss names become null. For an ordinary level after the first steps, a
    /// skill of 60 to 100 drops to 57 to 95 after 7 losses and to 54 to 90 after 12.
    /// </summary>
    private static LevelParameters ToRow(Level level, Strength strength) => new()
    {
        Id = level.Number,
        Level = level.Number,
        StartingPlayerChance = level.Starts ?? strength.PlayerStarts / 100f,
        MinBotDifficulty = strength.MinSkill,
        MaxBotDifficulty = strength.MaxSkill,
        SearchDepth = strength.Depth,

        // Bosses don't get this extra reduction after many losses. They play three rounds, so the game's usual help after each loss is enough.
        DifficultyOverrides = level.Number <= Level.LastFirstStep || level.IsBoss ? null : [Ease(strength, 7, .95f), Ease(strength, 12, .9f)],
        WinTargetScore = level.Target,
        Player1Board = Level.ReadPits(level.Board),
        Player2Board = Level.ReadPits(level.Theirs ?? level.Board),
        EarlierBoards = level.EarlierBoards.Count == 0 ? null : [.. level.EarlierBoards.Select(static pits => new EarlierBoardData
        {
            Player1Board = Level.ReadPits(pits.Board),
            Player2Board = Level.ReadPits(pits.Theirs ?? pits.Board),
        })],
        Player1Store = level.Stores.Own > 0 ? level.Stores.Own : null,
        Player2Store = level.Stores.Theirs > 0 ? level.Stores.Theirs : null,
        BossId = level.Boss == "" ? null : level.Boss,
        LoadoutData = level.Boosts == "" ? null : CreateLoadout(level.Boosts),

        PowerupsStoreCountDifferenceThreshold = FindBoostThreshold(level),
        KeepPlayingDifficultyReduce = 25,
        BoostUsageDifficultyReduce = 5,
        TurnSeconds = level.TurnSeconds,
        LeftOutRule = level.Chapter.LeftOut,

        // Announce the usual rules only when they return after other ones.
        Chapter = level.Chapter != Chapter.Usual || Chapter.Of(level.Number - 1) != Chapter.Usual ? $"chapter.{level.Chapter.Id}" : null,
        BotProfileId = level.Style == BotProfileNames.LegacyBot ? null : level.Style,
    };

    /// <summary>Returns how many stones a boost must gain for the opponent to use it, or null if they have none.</summary>
    private static int? FindBoostThreshold(Level level)
    {
        // ToRow leaves LoadoutData null on the same condition, so a row has either both a loadout
        // and a threshold or neither.
        if (level.Boosts == "") return null;

        // While players are still learning what boosts do, opponents use them sooner.
        const int LastLesson = 40;
        // Level 40 still gets 0, so a boost that gains nothing is enough there; from level 41 on
        // it must gain at least one stone.
        return level.Number <= LastLesson ? 0 : 1;
    }

    /// <param name="boosts">The boosts in the form of <see cref="Level.Boosts"/>.</param>
    private static LoadoutData CreateLoadout(string boosts)
    {
        // The perk is taken out of the string first, since a loadout keeps it in a field of its
        // own and not among the counted boosts.
        const char TakeOne = 'T';
        // Equal letters become one entry with a count: "BB" gives a single boost_incinerate with
        // 2, and "BSP" gives three entries with 1 each, in the order of their first letters.
        var groups = boosts.Where(static boost => boost != TakeOne).GroupBy(static boost => boost);
        // Without a T the perk is an empty string, not null. More than one T would still give one
        // perk, as Contains doesn't count.
        var perk = boosts.Contains(TakeOne) ? Boosts[TakeOne] : "";
        // For "T" alone the list of boosts is empty, but the level still gets a loadout because of
        // its perk.
        return new([.. groups.Select(static group => new BoostData(Boosts[group.Key], group.Count()))], perk);
    }

    /// <summary>Weakens the opponent once the player has lost the level this many times.</summary>
    private static LossDifficultyOverrideData Ease(Strength strength, int attempts, float factor) =>
        new()
        {
            LossCountThreshold = attempts,
            MinBotDifficulty = MathF.Round(strength.MinSkill * factor),
            MaxBotDifficulty = MathF.Round(strength.MaxSkill * factor),
        };
}
