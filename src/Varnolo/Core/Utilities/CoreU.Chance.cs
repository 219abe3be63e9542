namespace Varnolo.Core.Utilities;

/// <summary>
/// Random decisions. Those that both players of a duel must share draw from the seeded <see cref="Random"/>, if <c>useCoreRandom</c> is set. All others,
/// including the "raw" ones, are different on each machine.
/// </summary>
public static partial class CoreU
{
    private const string Digits = "0123456789";
    private const string Capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    private const string SmallLetters = "abcdefghijklmnopqrstuvwxyz";

    /// <summary>Returns true with the given probability. By default, both players of a duel get the same result.</summary>
    public static bool Roll(float chance, bool useCoreRandom = true)
    {
        var roll = useCoreRandom ? Random.Range(0f, 1f) : System.Random.Shared.NextSingle();
        return roll <= chance;
    }

    /// <summary>Returns true with the given probability, and each machine gets its own result. Unlike <see cref="Roll"/>, never returns true for 0.</summary>
    public static bool RawRoll(float chance) => chance switch
    {
        0 => false,
        1 => true,
        _ => ThreadSafeRandom.NextDouble() <= chance,
    };

    /// <summary>Returns a random element. By default, each machine chooses for itself.</summary>
    public static T ChooseOne<T>(IReadOnlyList<T> list, bool useCoreRandom = false) => list[Random.Index(list.Count, useCoreRandom)];

    /// <summary>Returns a random element. Each machine chooses for itself.</summary>
    public static T RawChooseOne<T>(IReadOnlyList<T> list) => ChooseOne(list, useCoreRandom: false);

    /// <summary>Returns a random number for visual variation that has no effect on the game.</summary>
    public static float CosmeticRandom(float min, float max) => Random.Cosmetic(min, max);

    /// <summary>Returns a random string. Each kind of character is equally frequent, regardless of how many characters it has.</summary>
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
