namespace Varnolo.Match.Engine;

public static class BoostType
{
    /// <summary>Burns all stones of a pit.</summary>
    public const string Incinerate = "Incinerate";

    /// <summary>Pushes the stones of a pit back by one.</summary>
    public const string BackOne = "BackOne";

    /// <summary>Exchanges the stones of a pit and the one across.</summary>
    public const string Swap = "Swap";

    /// <summary>Takes one stone of a pit home.</summary>
    public const string TakeOne = "TakeOne";

    /// <summary>No boost, but kept among them: it pays for going on after a lost round.</summary>
    public const string KeepPlayingToken = "KeepPlayingToken";
}
