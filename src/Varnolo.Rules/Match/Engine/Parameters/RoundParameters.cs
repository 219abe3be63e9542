using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

public sealed class RoundParameters
{
    /// <summary>The stones on the board when the round starts.</summary>
    [JsonConverter(typeof(BoardLayoutConverter))]
    public required BoardLayout BoardLayout { get; set; }

    /// <summary>The number of stones in a store that wins the round.</summary>
    public int TargetScore { get; set; }

    public RoundGoalOverride? PlayerGoal { get; set; }
    public RoundGoalOverride? OpponentGoal { get; set; }
    public List<RoundModifier>? RoundModifiers { get; set; }

    internal RoundParameters Clone() => (RoundParameters)MemberwiseClone();
}

/// <summary>A goal other than the target score. It's only for display; the engine doesn't evaluate it.</summary>
public sealed class RoundGoalOverride
{
    public string? RoundGoalOverrideType { get; set; }
    public int OverrideGoalTarget { get; set; }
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

    /// <summary>The bot's settings. They aren't serialised, because other players mustn't know how a bot plays.</summary>
    [JsonIgnore] public RoundModifierConfig? ModifierConfig { get; set; }
}
