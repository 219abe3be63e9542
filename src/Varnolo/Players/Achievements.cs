namespace Varnolo.Players;

/// <summary>What a platform could honour the player for. No desktop keeps such a list for us, so nobody is told.</summary>
public static class Achievements
{
    public const string Apprentice = "apprentice", Paparazzi = "paparazzi", ExpensiveTastes = "expensive_tastes", CantGetEnough = "cant_get_enough",
        BowToMe = "bow_to_me", CafeConqueror = "cafe_conqueror", Shopaholic = "shopaholic";

    public static void Achieve(string id) { }
}
