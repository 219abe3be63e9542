namespace Varnolo.Core.Utilities;

/// <summary>
/// Chances and choices. Those with a <c>useCoreRandom</c> may draw from the seeded <see cref="Random"/>; all others
/// leave its sequence alone.
/// </summary>
public static partial class CoreU
{
    private const string Digits = "0123456789";
    private const string Capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    private const string SmallLetters = "abcdefghijklmnopqrstuvwxyz";

    public static bool Roll(float chance, bool useCoreRandom = true) =>
        (useCoreRandom ? Random.Range(0f, 1f) : System.Random.Shared.NextSingle()) <= chance;

    /// <summary>Never at a chance of 0, always at 1.</summary>
    public static bool RawRoll(float chance) => chance != 0 && (chance == 1 || ThreadSafeRandom.NextDouble() <= chance);

    public static T ChooseOne<T>(IReadOnlyList<T> list, bool useCoreRandom = false) => list[Random.Index(list.Count, useCoreRandom)];

    public static T RawChooseOne<T>(IReadOnlyList<T> list) => ChooseOne(list);

    /// <summary>For what only looks different each time and never counts.</summary>
    public static float CosmeticRandom(float min, float max) => Random.Cosmetic(min, max);

    /// <summary>A text in which every kind of character is equally frequent, however many of its kind there are.</summary>
    public static string RandomString(int length, bool useCapitalLetters = true, bool useSmallLetters = false, bool useNumbers = true)
    {
        List<string> kinds = [];
        if (useNumbers) kinds.Add(Digits);
        if (useCapitalLetters) kinds.Add(Capitals);
        if (useSmallLetters) kinds.Add(SmallLetters);
        return string.Concat(Generate(length, _ =>
        {
            var kind = RawChooseOne(kinds);
            return kind[System.Random.Shared.Next(kind.Length)];
        }));
    }
}
