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
/// Everything that is needed to start a match. All listeners share it. During play, only the item counts and the target of a continued round
/// change.
/// </summary>
public sealed class MatchParameters
{
    /// <summary>The local player, who has pits 0 to 5 and store 6.</summary>
    public string? PlayerId { get; set; }

    /// <summary>The other player, who has pits 7 to 12 and store 13.</summary>
    public string? OpponentId { get; set; }

    public string? StartingPlayerId { get; set; }
    public string? MatchId { get; set; }
    public string? PlayerStoneSkin { get; set; }
    public string? OpponentStoneSkin { get; set; }
    public string? BoardSkin { get; set; }
    public string GameMode { get; set; } = GameModeType.Local;
    public MatchInventory? PlayerMatchInventory { get; set; }
    public MatchInventory? OpponentMatchInventory { get; set; }

    /// <summary>One entry for each round that can be played.</summary>
    public RoundParameters[] RoundParameters { get; set; } = [];

    /// <summary>The features of this match. Features without a modifier are off.</summary>
    [JsonProperty(ItemConverterType = typeof(MatchModifierConverter))]
    public List<IMatchModifier>? MatchModifiers { get; set; }

    [JsonConverter(typeof(MatchMetadataConverter))]
    public MatchMetadata? Metadata { get; set; }

    /// <summary>Whether this is a duel, even if a bot has taken the opponent's place.</summary>
    [JsonIgnore] public bool IsDuel => Metadata is PvPMatchMetadata;

    [JsonIgnore] public bool IsLevel => GameMode == GameModeType.PvE && !IsDuel;

    /// <summary>The stones that are added when a round is drawn.</summary>
    [JsonConverter(typeof(BoardLayoutConverter))]
    public BoardLayout? DrawAddStonesLayout { get; set; }

    public MatchInventory? GetInventory(string? playerId) => playerId == PlayerId ? PlayerMatchInventory : OpponentMatchInventory;

    public string? GetOtherPlayer(string? playerId) => playerId == PlayerId ? OpponentId : PlayerId;

    public IMatchModifier? FindModifier(string matchHandlerType) => MatchModifierHandlerRegistry.Find(MatchModifiers, matchHandlerType);

    /// <summary>Returns a copy on which the match can be continued. It has its own item counts and targets and shares everything else.</summary>
    public MatchParameters Clone()
    {
        var copy = (MatchParameters)MemberwiseClone();
        copy.PlayerMatchInventory = PlayerMatchInventory?.Clone();
        copy.OpponentMatchInventory = OpponentMatchInventory?.Clone();
        copy.RoundParameters = Array.ConvertAll(RoundParameters, static round => round.Clone());
        return copy;
    }
}
