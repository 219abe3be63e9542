using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Engine;
using Varnolo.Players.Powerups;

namespace Varnolo.Match.Session.Levels;

internal interface IMatchModifierConfigProvider : IRemoteConfigDataProvider<MatchModifierConfigData>
{
    MatchModifierConfigItem GetMatchModifierConfig(string? matchModifierId);
    IReadOnlyList<MatchModifierConfigItem> GetAllMatchModifiers();
}

internal sealed class MatchModifierConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("matchModifiers")] public List<MatchModifierConfigItem>? MatchModifiers { get; init; }
}

/// <summary>A set of rules that apply in addition to sowing.</summary>
internal sealed class MatchModifierConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("matchModifierId")] public string? MatchModifierId { get; init; }
    [JsonProperty("modifiers")] public List<MatchModifierData>? Modifiers { get; init; }

    /// <summary>Converts the rules. Unknown ones are left out.</summary>
    /// <param name="layouts">Provides the layout of the stones that are added when the player continues after a loss.</param>
    public List<IMatchModifier> ConvertToMatchModifiers(IBoardLayoutConfigProvider layouts) =>
        [.. (Modifiers ?? []).Select(modifier => modifier.Convert(layouts)).OfType<IMatchModifier>()];
}

/// <summary>A single rule. Which of the settings apply depends on <see cref="MatchHandlerType"/>.</summary>
internal sealed record MatchModifierData
{
    /// <summary>One of <see cref="MatchModifierType"/>.</summary>
    public string? MatchHandlerType { get; init; }
    public bool? EnableHints { get; init; }

    /// <summary>The name of the layout for the stones that are added when the player continues after a loss.</summary>
    public object? AddStonesLayout { get; init; }

    /// <summary>The time limit of a turn, in seconds.</summary>
    public float? InitialTimerDuration { get; init; }
    public float? TimeExtensionSeconds { get; init; }
    public bool? PlayerBoostsEnabled { get; init; }
    public bool? OpponentBoostsEnabled { get; init; }

    /// <summary>Boost prices for these matches. They replace those in <see cref="PowerUpsConfig"/>.</summary>
    public Dictionary<string, int>? BoostCosts { get; init; }
    public StoneSpeedConfig? StoneSpeedConfig { get; init; }
    public HintConfig? HintConfig { get; init; }
    public List<int>? KeepPlayingTargetIncrements { get; init; }

    internal IMatchModifier? Convert(IBoardLayoutConfigProvider layouts)
    {
        switch (MatchHandlerType)
        {
            case MatchModifierType.BoostMode:
                return new BoostModifier
                {
                    PlayerBoostsEnabled = PlayerBoostsEnabled ?? true,
                    OpponentBoostsEnabled = OpponentBoostsEnabled ?? true,
                    BoostCosts = PowerUpsConfig.Instance.GetBoostCosts(BoostCosts),
                };
            case MatchModifierType.CaptureMode:
                return new CaptureModifier { EnableHints = EnableHints ?? true };
            case MatchModifierType.ExtraMoveMode:
                return new ExtraMoveModifier { EnableHints = EnableHints ?? true };
            case MatchModifierType.YnwaHint:
                // Lets the board hint at the best move.
                return new YNWAHintModifier(HintConfig ?? HintConfig.CreateDefault());
            case MatchModifierType.StoneSpeed:
                return new StoneSpeedMatchModifier(StoneSpeedConfig);
            case MatchModifierType.AlternatingStartingPlayer:
                return new AlternatingStartingPlayerModifier();
            case MatchModifierType.TimedMode when InitialTimerDuration is > 0 and var duration:
                return new TimedModeModifier(duration, TimeExtensionSeconds ?? 0);
            case MatchModifierType.KeepPlaying:
                return new KeepPlayingModifier
                {
                    AddStonesLayout = AddStonesLayout?.ToString() is { } layoutId ? layouts.GetBoardLayoutConfig(layoutId).ConvertToBoardLayout() : null,
                    TargetIncrements = KeepPlayingTargetIncrements,
                };
            // Also a TimedMode without a duration.
            default:
                Log.Warning($"Unknown MatchHandlerType: {MatchHandlerType}");
                return null;
        }
    }
}

internal sealed class MatchModifierConfig : LevelTable<MatchModifierConfig, MatchModifierConfigData, MatchModifierConfigItem>, IMatchModifierConfigProvider
{
    private MatchModifierConfig() : base("MatchModifierConfig", remoteKey: "matchModifierConfig", subject: "match modifier") { }

    public MatchModifierConfigItem GetMatchModifierConfig(string? matchModifierId) => Get(matchModifierId);

    public IReadOnlyList<MatchModifierConfigItem> GetAllMatchModifiers() => GetAll();

    protected override List<MatchModifierConfigItem>? GetRows(MatchModifierConfigData data) => data.MatchModifiers;

    protected override string? GetKey(MatchModifierConfigItem row) => row.MatchModifierId;

    protected override MatchModifierConfigItem CreateFallback(string key) => new() { MatchModifierId = key, Modifiers = [] };
}
