namespace Varnolo.Match.Engine;

public static class MatchMetadataType
{
    public const string PvE = "PvE";
    public const string PvP = "PvP";
    public const string Default = "Unknown";
}

public static class PvPType
{
    public const string PvP = "PvP";
    public const string PwF = "PwF";
}

/// <summary>Information about a match for the UI, such as the opponent's name.</summary>
public class MatchMetadata(string? metadataType = null)
{
    public string? MetadataType { get; set; } = metadataType;

    /// <summary>The name of a character in the game, or the name that an online player has chosen.</summary>
    public string? OpponentName { get; set; }
}

public sealed class PvEMatchMetadata() : MatchMetadata(MatchMetadataType.PvE)
{
    public int SagaLevel { get; set; }
    public bool HasPreviouslyCompleted { get; set; }
    public int PlayerRoundWins { get; set; }
    public int OpponentRoundWins { get; set; }
}

public sealed class PvPMatchMetadata() : MatchMetadata(MatchMetadataType.PvP)
{
    public string? PvPType { get; set; }
}
