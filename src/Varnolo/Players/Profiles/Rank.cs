namespace Varnolo.Players.Profiles;

/// <summary>How well the player has done in a level.</summary>
public enum Rank { None = 0, One = 1, Two = 2, Three = 3, Superb = 4, Perfect = 5 }
