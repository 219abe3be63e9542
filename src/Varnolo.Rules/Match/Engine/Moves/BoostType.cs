namespace Varnolo.Match.Engine;

public static class BoostType
{
    /// <summary>Burns all stones in a pit.</summary>
    public const string Incinerate = "Incinerate";

    /// <summary>Moves the stones of a pit back to the previous one.</summary>
    public const string BackOne = "BackOne";

    /// <summary>Swaps the stones of a pit with those of the opposite pit.</summary>
    public const string Swap = "Swap";

    /// <summary>Moves one stone from a pit to the player's store.</summary>
    public const string TakeOne = "TakeOne";

    /// <summary>Not a boost, but stored like one: it pays for continuing a lost round.</summary>
    public const string KeepPlayingToken = "KeepPlayingToken";
}
