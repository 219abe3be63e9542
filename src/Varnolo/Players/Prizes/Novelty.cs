namespace Varnolo.Players.Prizes;

/// <summary>What a prize adds to the things that the player already owns.</summary>
public enum Novelty
{
    /// <summary>The player has none of this item.</summary>
    New,

    /// <summary>The player gets more of something.</summary>
    More,

    /// <summary>The player owns the item, and can't own it twice. They get something else for it.</summary>
    Duplicate,
}
