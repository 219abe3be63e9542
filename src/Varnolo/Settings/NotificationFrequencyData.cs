/*
 * Counts notifications by type in an array indexed by the numeric value of the type. In JSON the
 * counts are keyed by name instead, so the converter translates between the two through the
 * indexer. GameSettings keeps an instance in its stored document and increments it.
 */
using Newtonsoft.Json;

namespace Varnolo.Settings;

/// <summary>What a system notification reminds the player of.</summary>
public enum NotificationType
{
    /// <summary>
    /// The values must run from 0 without gaps, because they are array indexes. Reordering keeps
    /// stored counts intact, but renaming a type orphans its count.
    /// </summary>
    StoreChest,
    StarChest,
    EventStreak,
    PiggyBankFull,
    LivesFull,
    PvPMode,
    EventInfiniteLives,
    StarTournamentReward,
    StarTournamentChangeRank,
    StarTournamentEndingSoon,
}

/// <summary>How many notifications of each type were shown today.</summary>
[JsonConverter(typeof(Converter))]
public sealed class NotificationFrequencyData
{
    private readonly int[] _counts = new int[Enum.GetValues<NotificationType>().Length];

    public int this[NotificationType type]
    {
        get => _counts[ToIndex(type)];
        set => _counts[ToIndex(type)] = value;
    }

    public void Reset() => Array.Clear(_counts);

    /// <summary>
    /// Rejects undefined values with an exception that names the type, rather than a bare index
    /// error.
    /// </summary>
    private static int ToIndex(NotificationType notificationType) =>
        Enum.IsDefined(notificationType)
            ? (int)notificationType
            : throw new ArgumentOutOfRangeException(nameof(notificationType), notificationType, "Unknown notification");

    /// <summary>Stores each count under its own name, such as "LivesFullCurrentDailyCount".</summary>
    private sealed class Converter : JsonConverter<NotificationFrequencyData>
    {
        private const string Suffix = "CurrentDailyCount";

        public override NotificationFrequencyData ReadJson(
            JsonReader reader, Type objectType, NotificationFrequencyData? existingValue, bool hasExistingValue, JsonSerializer serializer)
        {
            // Reusing the existing object keeps the counts that the JSON doesn't mention.
            var counts = existingValue ?? new();
            foreach (var (name, count) in serializer.Deserialize<Dictionary<string, int>>(reader) ?? [])
                if (name.EndsWith(Suffix, StringComparison.Ordinal) && Enum.TryParse<NotificationType>(name[..^Suffix.Length], out var type))
                    counts[type] = count;
            return counts;
        }

        public override void WriteJson(JsonWriter writer, NotificationFrequencyData? value, JsonSerializer serializer) =>
            serializer.Serialize(writer, Enum.GetValues<NotificationType>().ToDictionary(static type => type + Suffix, type => value![type]));
    }
}
