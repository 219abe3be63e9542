using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

public sealed class RoundParameters
{
    /// <summary>How the round's board is laid.</summary>
    [JsonConverter(typeof(BoardLayoutConverter))]
    public required BoardLayout BoardLayout { get; set; }

    /// <summary>The stones in a store that win the round.</summary>
    public int TargetScore { get; set; }

    public RoundGoalOverride? PlayerGoal { get; set; }
    public RoundGoalOverride? OpponentGoal { get; set; }
    public List<RoundModifier>? RoundModifiers { get; set; }

    internal RoundParameters Clone() => (RoundParameters)MemberwiseClone();
}

/// <summary>Another goal than the target score. The engine carries it for those who show it.</summary>
public sealed class RoundGoalOverride
{
    public string? RoundGoalOverrideType { get; set; }
    public int OverrideGoalTarget { get; set; }
}

internal static class RoundGoalOverrideType
{
    public const string ExtraTurnGoal = "ExtraTurnGoal";
    public const string CaptureGoal = "CaptureGoal";
}

public static class RoundModifierType
{
    public const string AI = "AI";
    public const string AIPlayerBot = "AIPlayerBot";
    public const string AIOpponentBot = "AIOpponentBot";
}

public abstract class RoundModifierConfig;

public sealed class RoundModifier
{
    public string? Name { get; set; }

    /// <summary>How a bot plays is nobody else's business, so it is told in no text.</summary>
    [JsonIgnore] public RoundModifierConfig? ModifierConfig { get; set; }
}
