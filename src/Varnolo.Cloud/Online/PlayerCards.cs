using System.Buffers;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Reads the cards that players show to others.</summary>
public static class PlayerCards
{
    /// <summary>
    /// The longest names, ids and lists on a card. The game never creates longer ones, but a modified client could, and a leaderboard must load a hundred cards
    /// quickly.
    /// </summary>
    private const int MaxTextLength = 64, MaxIdLength = 32, MaxListLength = 16;

    /// <summary>The characters allowed in ids. Others would take several times as much space whenever a leaderboard is sent.</summary>
    private static readonly SearchValues<char> IdLetters = SearchValues.Create("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 _-#./:()");

    private static readonly HashSet<string> Fields = [.. typeof(MultiplayerProfile).GetProperties().Select(static property => property.Name)];

    /// <summary>
    /// The fields that the cloud takes from a player's save. Don't add any that players could cheat with: the cloud must count those itself, and
    /// <see cref="Cloud.Backend.CardTable"/> adds them to the card.
    /// </summary>
    private static readonly HashSet<string> FieldsFromSave =
    [
        nameof(MultiplayerProfile.Name),
        nameof(MultiplayerProfile.Wares),
        nameof(MultiplayerProfile.HasFace),
        nameof(MultiplayerProfile.Traits),
        nameof(MultiplayerProfile.Boosters),
        nameof(MultiplayerProfile.Perk),
        nameof(MultiplayerProfile.Ball),
        nameof(MultiplayerProfile.CountryCode),
        nameof(MultiplayerProfile.CountryName),
        // The cloud only believes these if the player is new to it. From then on, it counts them itself.
        nameof(MultiplayerProfile.Trophies),
    ];

    /// <summary>Returns the card from a player's save, or null if it's invalid.</summary>
    public static MultiplayerProfile? ReadFromSave(IReadOnlyDictionary<string, object?> fields) =>
        Read(fields.Where(static field => FieldsFromSave.Contains(field.Key)).ToDictionary());

    /// <summary>
    /// Returns a card without anything that other games can't show, or null if it's invalid. The cloud calls this before storing a card. Games call it again,
    /// because they can't be sure that the cloud did.
    /// </summary>
    public static MultiplayerProfile? Read(IReadOnlyDictionary<string, object?> fields)
    {
        try
        {
            var card = CloudValue.To<MultiplayerProfile>(fields.Where(static field => Fields.Contains(field.Key)).ToDictionary());
            card.Name = Clean(card.Name, PlayerNames.MaxLength);
            card.Wares = [.. (card.Wares ?? []).Where(IsId).Take(MaxListLength)];
            card.Traits = [.. (card.Traits ?? []).Where(static trait => trait != null && IsId(trait.ID) && IsId(trait.HEXColor)).Take(MaxListLength)];
            card.Boosters = [.. (card.Boosters ?? []).Where(static boost => boost != null && IsId(boost.ID))
                .Take(MaxListLength)
                .Select(static boost => boost with { Amount = Math.Max(0, boost.Amount) })];
            card.Perk = IsId(card.Perk) ? card.Perk : null;
            card.Ball = IsId(card.Ball) ? card.Ball : null;
            card.Trophies = Math.Max(0, card.Trophies);
            card.CountryCode = Clean(card.CountryCode, MaxTextLength);
            card.CountryName = Clean(card.CountryName, MaxTextLength);
            return card;
        }
        catch (Exception exception) when (exception is InvalidCastException or FormatException or OverflowException or ArgumentException)
        {
            return null;
        }
    }

    private static string? Clean(string? text, int maxLength) => text == null ? null : PlayerNames.Clean(text, maxLength);

    private static bool IsId(string? text) => text is { Length: <= MaxIdLength } && !text.AsSpan().ContainsAnyExcept(IdLetters);
}
