using System.Buffers;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Reads what players show of themselves.</summary>
public static class PlayerCards
{
    /// <summary>
    /// What others have written may be anything; names and lists longer than these are not the game's. Whoever looks at a
    /// leaderboard is sent a hundred cards, and must not wait long for them.
    /// </summary>
    private const int LongestText = 64, LongestId = 32, LongestList = 16;

    /// <summary>Other letters would take several times their room on the way to everybody who looks at a leaderboard.</summary>
    private static readonly SearchValues<char> IdLetters = SearchValues.Create("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 _-#./:()");

    private static readonly HashSet<string> Fields = [.. typeof(MultiplayerProfile).GetProperties().Select(static property => property.Name)];

    /// <summary>
    /// The card that somebody has written, as every game can read and show it; null for what is none. The cloud keeps no
    /// other, and a game looks again, since it has not seen its cloud do so.
    /// </summary>
    public static MultiplayerProfile? Read(IReadOnlyDictionary<string, object?> written)
    {
        try
        {
            var card = CloudValue.To<MultiplayerProfile>(written.Where(static field => Fields.Contains(field.Key)).ToDictionary());
            card.Name = Clean(card.Name, PlayerNames.MaxLength);
            card.Wares = [.. (card.Wares ?? []).Where(IsId).Take(LongestList)];
            card.Traits = [.. (card.Traits ?? []).Where(static trait => trait != null && IsId(trait.ID) && IsId(trait.HEXColor)).Take(LongestList)];
            card.Boosters = [.. (card.Boosters ?? []).Where(static boost => boost != null && IsId(boost.ID))
                .Take(LongestList)
                .Select(static boost => boost with { Amount = Math.Max(0, boost.Amount) })];
            card.Perk = IsId(card.Perk) ? card.Perk : null;
            card.Ball = IsId(card.Ball) ? card.Ball : null;
            card.Trophies = Math.Max(0, card.Trophies);
            card.CountryCode = Clean(card.CountryCode, LongestText);
            card.CountryName = Clean(card.CountryName, LongestText);
            return card;
        }
        catch (Exception exception) when (exception is InvalidCastException or FormatException or OverflowException or ArgumentException)
        {
            return null;
        }
    }

    private static string? Clean(string? text, int maxLength) => text == null ? null : PlayerNames.Clean(text, maxLength);

    private static bool IsId(string? text) => text is { Length: <= LongestId } && !text.AsSpan().ContainsAnyExcept(IdLetters);
}
