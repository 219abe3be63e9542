using System.Buffers;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Reads the cards that players show to others.</summary>
public static class PlayerCards
{
    /// <summary>
    /// Cards written by others can contain anything, but the game never creates longer names or lists than these. A
    /// leaderboard loads a hundred cards, which mustn't take long.
    /// </summary>
    private const int LongestText = 64, LongestId = 32, LongestList = 16;

    /// <summary>Other characters would take several times as much space each time a leaderboard is sent.</summary>
    private static readonly SearchValues<char> IdLetters = SearchValues.Create("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 _-#./:()");

    private static readonly HashSet<string> Fields = [.. typeof(MultiplayerProfile).GetProperties().Select(static property => property.Name)];

    /// <summary>
    /// Returns a card in a form that every game can read and show, or null if it's invalid. The cloud only stores such
    /// cards, but games check again, since they can't know whether their cloud does so.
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
