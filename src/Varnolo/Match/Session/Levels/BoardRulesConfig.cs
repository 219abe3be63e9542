using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

/// <summary>What unlocks a board rule.</summary>
public static class BoardRuleUnlockType
{
    public const string Level = "level";

    /// <summary>A boost or a perk that the player has equipped.</summary>
    public const string Inventory = "Inventory";
}

/// <summary>Rules of the older board that new players learn one at a time.</summary>
public enum OverrideRules { FreeTurnRule = 1, CaptureRule = 2 }

/// <summary>The screen after winning a level that taught a rule.</summary>
public static class BoardRuleVictoryView
{
    public const string Default = "default";

    /// <summary>Shows what the player has learnt and lets them claim it.</summary>
    public const string Claim = "claim";
}

/// <summary>
/// The base class of three tables that read the same file: which level teaches what, on which slides, and the goals of the levels.
/// </summary>
internal abstract class BoardRulesTable<TConfig, TData> : RemoteConfig<TConfig, TData>
    where TConfig : class
    where TData : class, new()
{
    protected sealed override string DataPath => "Data/BoardRules";
    protected sealed override string RemoteConfigPath => "boardRules";
}

public interface IBoardRulesUnlockConfigDataProvider : IRemoteConfigDataProvider<BoardRulesUnlockConfigData>
{
    /// <summary>The topics that belong to levels. Each is a rule.</summary>
    List<BoardRulesUnlockSet> RuleTopics { get; }

    /// <summary>The topics about boosts and perks. The player learns each one when they first equip it.</summary>
    List<BoardRulesUnlockSet> BoostTopics { get; }

    /// <summary>Returns the topic that belongs to this level, or null if it has none.</summary>
    BoardRulesUnlockSet? FindTopic(int level);

    /// <summary>Whether a rule of the older board applies in this level. New players begin with few rules, and each lesson adds its own.</summary>
    bool IsRuleUnlocked(OverrideRules rule, int level);
}

public sealed class BoardRulesUnlockConfigData
{
    [JsonProperty("boardRulesUnlockSets")] public List<BoardRulesUnlockSet>? BoardRulesUnlockSets { get; init; }
}

/// <summary>A topic that the game teaches: one rule, boost or perk, and when the player learns it.</summary>
public sealed record BoardRulesUnlockSet
{
    /// <summary>Identifies the rule, its slides, its scripted match, and the saved entry for having learnt it.</summary>
    [JsonProperty("key")] public string? Key { get; init; }
    [JsonProperty("unlockCriteria")] public UnlockCriteria? UnlockCriteria { get; init; }

    /// <summary>One of <see cref="BoardRuleUnlockType"/>.</summary>
    [JsonProperty("unlockType")] public string? UnlockType { get; init; }

    /// <summary>The older board's rules that start with this topic: names from <see cref="OverrideRules"/>.</summary>
    [JsonProperty("unlockRuleOnStart")] public List<string>? UnlockRuleOnStart { get; init; }
}

public sealed record UnlockCriteria
{
    [JsonProperty("level")] public int? Level { get; init; }

    /// <summary>The powerup's name.</summary>
    [JsonProperty("inventoryItem")] public string? InventoryItem { get; init; }
    [JsonProperty("type")] public string? Type { get; init; }

    /// <summary>One of <see cref="BoardRuleVictoryView"/>.</summary>
    [JsonProperty("victoryView")] public string? VictoryView { get; init; }
}

internal sealed class BoardRulesUnlockConfigDataProvider
    : BoardRulesTable<BoardRulesUnlockConfigDataProvider, BoardRulesUnlockConfigData>, IBoardRulesUnlockConfigDataProvider
{
    private BoardRulesUnlockConfigDataProvider() { }

    private List<BoardRulesUnlockSet> Sets => Data.BoardRulesUnlockSets ?? [];

    public List<BoardRulesUnlockSet> RuleTopics => Sets.FindAll(static set => set.UnlockType == BoardRuleUnlockType.Level);

    public List<BoardRulesUnlockSet> BoostTopics => Sets.FindAll(static set => set.UnlockType == BoardRuleUnlockType.Inventory);

    public BoardRulesUnlockSet? FindTopic(int level) => RuleTopics.FindLast(topic => topic.UnlockCriteria?.Level == level);

    public bool IsRuleUnlocked(OverrideRules rule, int level)
    {
        var laterTopics = RuleTopics.Where(topic => topic.UnlockCriteria?.Level > level);
        return !laterTopics.Any(topic => topic.UnlockRuleOnStart?.Contains($"{rule}") == true);
    }
}

public interface IBoardRulesSlidesConfigDataProvider : IRemoteConfigDataProvider<BoardRulesSlidesConfigData>
{
    /// <summary>Finds the slides for a rule, boost or perk. Returns false if it has none.</summary>
    bool GetSlides(string? key, [NotNullWhen(true)] out BoardRulesSlideDeck? deck);
}

public sealed class BoardRulesSlidesConfigData
{
    [JsonProperty("boardRulesSlideDecks")] public List<BoardRulesSlideDeck>? BoardRulesSlideDecks { get; init; }
}

/// <summary>The slides that explain a rule, in the order in which they are shown.</summary>
public sealed record BoardRulesSlideDeck
{
    [JsonProperty("key")] public string? Key { get; init; }
    [JsonProperty("slides")] public List<Slide> Slides { get; init; } = [];
}

public sealed record Slide
{
    [JsonProperty("order")] public int? Order { get; init; }
    [JsonProperty("header")] public string? Header { get; init; }
    [JsonProperty("body")] public string? Body { get; init; }

    /// <summary>The asset name of the picture on the slide.</summary>
    [JsonProperty("board")] public string? Board { get; init; }
    [JsonProperty("expression")] public string? Expression { get; init; }

    /// <summary>The step name to report to analytics when the slide is shown.</summary>
    [JsonProperty("trackCall")] public string? TrackCall { get; init; }
}

internal sealed class BoardRulesSlidesConfigDataProvider
    : BoardRulesTable<BoardRulesSlidesConfigDataProvider, BoardRulesSlidesConfigData>, IBoardRulesSlidesConfigDataProvider
{
    private BoardRulesSlidesConfigDataProvider() { }

    public bool GetSlides(string? key, [NotNullWhen(true)] out BoardRulesSlideDeck? deck)
    {
        deck = key == null ? null : Data.BoardRulesSlideDecks?.FindLast(other => other.Key == key);
        return deck != null;
    }
}

public interface ILevelGoalDialogueConfigDataProvider : IRemoteConfigDataProvider<LevelGoalDialogueConfigData>
{
    /// <summary>Finds the text about a level's goal. Returns false if it has none.</summary>
    bool GetLevelGoalDialogue(int level, [NotNullWhen(true)] out LevelGoalDialogueItem? item);
}

public sealed class LevelGoalDialogueConfigData
{
    [JsonProperty("levelGoalDialogues")] public List<LevelGoalDialogueItem>? LevelGoalDialogues { get; init; }
}

/// <summary>The goal of a level, in one sentence.</summary>
public sealed record LevelGoalDialogueItem
{
    [JsonProperty("level")] public int? Level { get; init; }
    [JsonProperty("body")] public string? Body { get; init; }
}

internal sealed class LevelGoalDialogueConfigDataProvider
    : BoardRulesTable<LevelGoalDialogueConfigDataProvider, LevelGoalDialogueConfigData>, ILevelGoalDialogueConfigDataProvider
{
    private LevelGoalDialogueConfigDataProvider() { }

    public bool GetLevelGoalDialogue(int level, [NotNullWhen(true)] out LevelGoalDialogueItem? item)
    {
        item = Data.LevelGoalDialogues?.FindLast(other => other.Level == level);
        return item != null;
    }
}
