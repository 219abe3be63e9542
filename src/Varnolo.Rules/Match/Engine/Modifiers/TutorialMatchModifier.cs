using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

/// <summary>The match is a lesson, whose steps are played in order.</summary>
public sealed class TutorialMatchModifier : IMatchModifier
{
    public string MatchHandlerType => MatchModifierType.Tutorial;

    [JsonProperty("tutorialSteps")] public TutorialStep[]? TutorialSteps { get; set; }
}

public static class LentBoosts
{
    /// <summary>The boosts that a lesson uses. It lends the player one of each, so that their own stock isn't used.</summary>
    public static IEnumerable<string> FindLentBoosts(this MatchParameters match)
    {
        if (match.FindModifier(MatchModifierType.Tutorial) is not TutorialMatchModifier { TutorialSteps: { } steps }) return [];
        return steps.Where(static step => step.Highlight?.Type == HighlightType.Boost)
            .Select(static step => step.Highlight!.Data?.BoostId)
            .Where(static boost => !string.IsNullOrEmpty(boost))
            .OfType<string>()
            .Distinct();
    }
}

public sealed class TutorialStep
{
    [JsonProperty("stepIndex")] public int StepIndex { get; set; }
    [JsonProperty("text")] public TutorialText? Text { get; set; }
    [JsonProperty("highlight")] public TutorialHighlight? Highlight { get; set; }
    [JsonProperty("spriteKey")] public string? SpriteKey { get; set; }
}

public sealed class TutorialText
{
    [JsonProperty("title")] public string? Title { get; set; }
    [JsonProperty("body")] public string? Body { get; set; }
}

public static class HighlightType
{
    public const string Slot = "Slot";
    public const string Boost = "Boost";
}

public sealed class TutorialHighlight
{
    [JsonProperty("type")] public string? Type { get; set; }
    [JsonProperty("data")] public TutorialHighlightData? Data { get; set; }
}

public sealed class TutorialHighlightData
{
    /// <summary>The slot to highlight, or −1 for none.</summary>
    [JsonProperty("slotIndex")] public int SlotIndex { get; set; } = -1;
    [JsonProperty("boostId")] public string? BoostId { get; set; }
}
