namespace Varnolo.Players;

/// <summary>The IDs of achievements that a platform could award. None are reported, because desktop systems have no such service.</summary>
public static class Achievements
{
    public const string Apprentice = "apprentice", Paparazzi = "paparazzi", ExpensiveTastes = "expensive_tastes", CantGetEnough = "cant_get_enough",
        BowToMe = "bow_to_me", CafeConqueror = "cafe_conqueror", Shopaholic = "shopaholic";

    public static void Achieve(string id) { }
}
