using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

public static class GameModeType
{
    public const string Local = "Local";
    public const string PvE = "PVE";
    public const string PvP = "PvP";
    public const string Bot = "Bot";
    public const string Tutorial = "Tutorial";
}

/// <summary>
/// Everything that a match needs to begin. All who watch the match share it; during play only item counts change,
/// and a round's target when somebody goes on after a loss.
/// </summary>
public sealed class MatchParameters
{
    /// <summary>The local player: pits 0 to 5 and store 6.</summary>
    public string? PlayerId { get; set; }

    /// <summary>The other one: pits 7 to 12 and store 13.</summary>
    public string? OpponentId { get; set; }

    public string? StartingPlayerId { get; set; }
    public string? MatchId { get; set; }
    public string? PlayerStoneSkin { get; set; }
    public string? OpponentStoneSkin { get; set; }
    public string? BoardSkin { get; set; }
    public string GameMode { get; set; } = GameModeType.Local;
    public MatchInventory? PlayerMatchInventory { get; set; }
    public MatchInventory? OpponentMatchInventory { get; set; }

    /// <summary>One entry for each round that may be played.</summary>
    public RoundParameters[] RoundParameters { get; set; } = [];

    /// <summary>The features of this match; what is missing is off.</summary>
    [JsonProperty(ItemConverterType = typeof(MatchModifierConverter))]
    public List<IMatchModifier>? MatchModifiers { get; set; }

    [JsonConverter(typeof(MatchMetadataConverter))]
    public MatchMetadata? Metadata { get; set; }

    /// <summary>Also against a bot: one that plays duels passes for a person.</summary>
    [JsonIgnore] public bool IsDuel => Metadata is PvPMatchMetadata;

    [JsonIgnore] public bool IsLevel => GameMode == GameModeType.PvE && !IsDuel;

    /// <summary>The stones that come onto the board when a round is drawn.</summary>
    [JsonConverter(typeof(BoardLayoutConverter))]
    public BoardLayout? DrawAddStonesLayout { get; set; }

    public MatchInventory? GetInventory(string? playerId) => playerId == PlayerId ? PlayerMatchInventory : OpponentMatchInventory;

    public string? GetOtherPlayer(string? playerId) => playerId == PlayerId ? OpponentId : PlayerId;

    public IMatchModifier? FindModifier(string matchHandlerType) => MatchModifierHandlerRegistry.Find(MatchModifiers, matchHandlerType);

    /// <summary>A copy to play on with: its item counts and targets are its own, all else is shared.</summary>
    public MatchParameters Clone()
    {
        var copy = (MatchParameters)MemberwiseClone();
        copy.PlayerMatchInventory = PlayerMatchInventory?.Clone();
        copy.OpponentMatchInventory = OpponentMatchInventory?.Clone();
        copy.RoundParameters = Array.ConvertAll(RoundParameters, static round => round.Clone());
        return copy;
    }
}
