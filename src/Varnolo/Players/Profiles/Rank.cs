namespace Varnolo.Players.Profiles;

/// <summary>
/// How well the player has done in a level. The last two are even better than three stars: screens show an emblem instead of the stars, and they count as
/// 4 and 5 stars.
/// </summary>
public enum Rank { None = 0, One = 1, Two = 2, Three = 3, Superb = 4, Perfect = 5 }
