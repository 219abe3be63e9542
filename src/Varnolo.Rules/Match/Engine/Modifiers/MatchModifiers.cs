using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

public static class MatchModifierType
{
    public const string AlternatingStartingPlayer = "AlternatingStartingPlayer";
    public const string YnwaHint = "YNWAHint";
    public const string KeepPlaying = "KeepPlaying";
    public const string TimedMode = "TimedMode";
    public const string ExtraMoveMode = "ExtraMoveMode";
    public const string CaptureMode = "CaptureMode";
    public const string BoostMode = "BoostMode";
    public const string StoneSpeed = "StoneSpeed";
    public const string Tutorial = "Tutorial";
}

/// <summary>Enables a feature of a match and holds its settings.</summary>
public interface IMatchModifier
{
    string MatchHandlerType { get; }
}

public sealed class BoostModifier : IMatchModifier
{
    public string MatchHandlerType => MatchModifierType.BoostMode;
    public bool PlayerBoostsEnabled { get; set; } = true;
    public bool OpponentBoostsEnabled { get; set; } = true;

    /// <summary>Prices in stones that differ in this match. All other boosts cost their <see cref="BoostRule.Price"/>.</summary>
    public Dictionary<string, int> BoostCosts { get; set; } = [];

    public int GetBoostCost(string boostType)
    {
        if (BoostCosts.TryGetValue(boostType, out var cost)) return cost;
        return BoostRule.Find(boostType)?.Price ?? 1;
    }

    /// <summary>Returns the modifier that applies to a match.</summary>
    public static BoostModifier? Find(MatchParameters parameters) => parameters.FindModifier(MatchModifierType.BoostMode) as BoostModifier;

    public bool IsEnabledFor(string? playerId, MatchParameters parameters) => playerId == parameters.PlayerId ? PlayerBoostsEnabled : OpponentBoostsEnabled;
}

/// <summary>A player whose sow ends in one of their own empty pits captures the stones in the opposite pit.</summary>
public sealed class CaptureModifier : IMatchModifier
{
    public string MatchHandlerType => MatchModifierType.CaptureMode;

    /// <summary>Whether to mark pits from which a sow would capture.</summary>
    public bool EnableHints { get; set; }
}

/// <summary>A player whose sow ends in their own store moves again.</summary>
public sealed class ExtraMoveModifier : IMatchModifier
{
    public string MatchHandlerType => MatchModifierType.ExtraMoveMode;

    /// <summary>Whether to mark pits from which a sow would earn an extra move.</summary>
    public bool EnableHints { get; set; }
}

/// <summary>A lost round can be continued for a token, with a higher target.</summary>
public sealed class KeepPlayingModifier : IMatchModifier
{
    private const int DefaultTargetIncrement = 10;

    public string MatchHandlerType => MatchModifierType.KeepPlaying;
    [JsonConverter(typeof(BoardLayoutConverter))]
    public BoardLayout? AddStonesLayout { get; set; }
    public List<int>? TargetIncrements { get; set; }

    /// <summary>Returns how much the target rises when the round is continued. The last entry also applies to all later attempts.</summary>
    public int GetTargetIncrement(int attemptIndex)
    {
        if (TargetIncrements is not { Count: > 0 } increments) return DefaultTargetIncrement;
        var lastIndex = increments.Count - 1;
        return increments[Math.Min(attemptIndex, lastIndex)];
    }
}

public abstract class StartingPlayerModifier : IMatchModifier
{
    public abstract string MatchHandlerType { get; }

    /// <summary>Returns the player who starts the round that is about to be set up.</summary>
    public abstract string? GetStartingPlayer(MatchData match);

    /// <summary>Returns who starts the next round: the player chosen by the match's rule or, without one, its configured starting player.</summary>
    internal static string? FindStartingPlayer(MatchData match) =>
        match.MatchParameters.FindModifier(MatchModifierType.AlternatingStartingPlayer) is StartingPlayerModifier modifier
            ? modifier.GetStartingPlayer(match)
            : match.MatchParameters.StartingPlayerId;
}

/// <summary>The opponent starts the second round, the player the third, and so on, whoever started the first.</summary>
public sealed class AlternatingStartingPlayerModifier : StartingPlayerModifier
{
    public override string MatchHandlerType => MatchModifierType.AlternatingStartingPlayer;

    public override string? GetStartingPlayer(MatchData match) => match.PlayedRounds.Count switch
    {
        0 => match.MatchParameters.StartingPlayerId,
        var rounds when rounds % 2 == 1 => match.MatchParameters.OpponentId,
        _ => match.MatchParameters.PlayerId,
    };
}

/// <summary>Turns have a time limit. If it's 0 seconds or less, the match behaves as if it didn't have this modifier.</summary>
public sealed class TimedModeModifier(float initialTimerDuration, float timeExtensionSeconds) : IMatchModifier
{
    public string MatchHandlerType => MatchModifierType.TimedMode;
    public float InitialTimerDuration { get; } = initialTimerDuration;
    public float TimeExtensionSeconds { get; } = timeExtensionSeconds;
}

/// <summary>The board hints at the best move.</summary>
public sealed class YNWAHintModifier(HintConfig hintConfig) : IMatchModifier
{
    public string MatchHandlerType => MatchModifierType.YnwaHint;
    public HintConfig HintConfig { get; } = hintConfig;
}

public sealed class StoneSpeedMatchModifier(StoneSpeedConfig? config = null) : IMatchModifier
{
    public string MatchHandlerType => MatchModifierType.StoneSpeed;
    public StoneSpeedConfig Config { get; } = config ?? StoneSpeedConfig.CreateDefault();
}
