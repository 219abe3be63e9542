/*
 * Keeps the history of the player's answers to rating requests, and converts it to and from
 * serialized text and a cloud record. RecordRatingInteraction and RecordCancelledInteraction check
 * their arguments, then hand an entry to Record, which appends it and schedules a save. Both ways
 * of loading, DeserializeFromString and ConvertDataInternal, end in LoadHistory, which drops
 * unusable entries and corrects the rest before it replaces the data. The queries derive their
 * answers from this one list.
 */
using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.LiveOps.Rating;

/// <summary>
/// The cloud record stores a member's name and the serialized text its number, so renaming or
/// renumbering a member changes how existing saves are read.
/// </summary>
internal enum RatingInteractionType { Rated = 0, Cancelled = 1 }

/// <param name="Stars">1 to 5, or 0 if the player didn't answer.</param>
/// <param name="NativePromptTriggered">Whether the store was asked to show its own prompt.</param>
internal sealed record RatingData(
    [property: JsonProperty("stars")] int Stars, [property: JsonProperty("feedback")] string Feedback,
    [property: JsonProperty("nativePromptTriggered")] bool NativePromptTriggered)
{
    /// <summary>
    /// Shared by cancelled interactions and by loaded entries without rating data, which works
    /// because the record's properties can't be set after construction.
    /// </summary>
    public static readonly RatingData None = new(0, "", false);
}

/// <summary>A player's response to a request for a rating.</summary>
/// <param name="InteractionTime">In UTC.</param>
internal sealed record RatingInteraction(
    [property: JsonProperty("level")] int Level, [property: JsonProperty("interactionType")] RatingInteractionType InteractionType,
    [property: JsonProperty("ratingData")] RatingData RatingData,
    [property: JsonProperty("interactionTime")] DateTime InteractionTime, [property: JsonProperty("sessionNumber")] int SessionNumber);

internal sealed class RatingSaveData : SaveData
{
    /// <summary>
    /// Runs for empty, deserialized and loaded data alike, so each new instance starts out dirty.
    /// </summary>
    public RatingSaveData() => MarkAsDirty();

    /// <summary>Oldest first.</summary>
    [JsonProperty("ratingHistory")] public List<RatingInteraction> RatingHistory { get; init; } = [];
}

/// <summary>Records when the player was asked to rate the game, and how they responded.</summary>
internal interface IRatingSaveDataProvider : IService
{
    void RecordRatingInteraction(int level, int stars, string? feedback, bool nativePromptTriggered, int currentSessionNumber);
    void RecordCancelledInteraction(int level, int currentSessionNumber);

    bool HasShownRatingAtLevel(int level);
    bool HasSubmittedFiveStarRating();
    /// <summary>
    /// Counts interactions rather than levels: two at level 12 and one at level 5 give 3, while
    /// GetLevelsWherePopupShown returns 5 and 12.
    /// </summary>
    int GetTotalRatingPromptsShown();
    RatingInteraction? GetLastInteraction();
    List<RatingInteraction> GetAllInteractions();

    /// <summary>Returns the levels after which the player was asked for a rating, each only once and in ascending order.</summary>
    List<int> GetLevelsWherePopupShown();
}

/// <inheritdoc cref="IRatingSaveDataProvider"/>
internal sealed class RatingSaveDataProvider() : BaseCloudSaveDataProvider<RatingSaveData>(autoInitialize: true), IRatingSaveDataProvider
{
    private const string LogPrefix = "[RatingSaveDataProvider]";
    private const int MaxStars = 5;

    private static readonly DateTime EarliestPlausibleTime = new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    /// <summary>
    /// Makes times read from text come out in UTC, which Correct needs because comparing DateTime
    /// values ignores their kind.
    /// </summary>
    private static readonly JsonSerializerSettings JsonSettings = new() { DateTimeZoneHandling = DateTimeZoneHandling.Utc };

    public override string DataFieldName => Constants.RatingSaveData;

    /// <summary>
    /// Creates the empty data on first use, so queries and recording work before anything has been
    /// loaded. Loading replaces the list, so read this property anew instead of keeping its result.
    /// </summary>
    private List<RatingInteraction> History => (_data ??= CreateEmptyData()).RatingHistory;

    public void RecordRatingInteraction(int level, int stars, string? feedback, bool nativePromptTriggered, int currentSessionNumber)
    {
        if (level < 1)
        {
            Log.Warning($"{LogPrefix} Invalid level for rating interaction");
            return;
        }
        // Accepts 1 to 5. A 0 is refused because it means no answer, which
        // RecordCancelledInteraction stores.
        if (stars is < 1 or > MaxStars)
        {
            Log.Warning($"{LogPrefix} Invalid star rating: {stars}");
            return;
        }
        Record(new(level, RatingInteractionType.Rated, new(stars, feedback ?? "", nativePromptTriggered), GameClock.UtcNow, currentSessionNumber));
        // The feedback itself is private, so it isn't logged.
        Log.Info($"{LogPrefix} Recorded rating: {stars} stars at level {level}, with {feedback?.Length ?? 0} characters of feedback");
    }

    public void RecordCancelledInteraction(int level, int currentSessionNumber)
    {
        if (level < 1)
        {
            Log.Warning($"{LogPrefix} Invalid level for cancelled interaction");
            return;
        }
        Record(new(level, RatingInteractionType.Cancelled, RatingData.None, GameClock.UtcNow, currentSessionNumber));
        Log.Info($"{LogPrefix} Recorded cancelled interaction at level {level}");
    }

    public bool HasShownRatingAtLevel(int level) => History.Exists(interaction => interaction.Level == level);

    /// <summary>
    /// One rating of exactly 5 anywhere in the history is enough, and makes
    /// RatingService.ShouldRequestReview refuse from then on.
    /// </summary>
    public bool HasSubmittedFiveStarRating() =>
        History.Exists(static interaction => interaction is { InteractionType: RatingInteractionType.Rated, RatingData.Stars: MaxStars });

    public int GetTotalRatingPromptsShown() => History.Count;

    public RatingInteraction? GetLastInteraction() => History.LastOrDefault();

    public List<RatingInteraction> GetAllInteractions() => [.. History];

    public List<int> GetLevelsWherePopupShown() => [.. History.Select(static interaction => interaction.Level).Distinct().Order()];

    public override object ConvertToCloudFirestore() => new FirestoreRatingSaveData { RatingHistory = History.ConvertAll(ToRecord) };

    public override string SerializeToString() => JsonConvert.SerializeObject(_data ?? CreateEmptyData(), JsonSettings);

    public override void DeserializeFromString(string serializedData)
    {
        // Text that holds only a JSON null ends in this exception, and malformed text throws as
        // well. Either way _data keeps its earlier value, since LoadHistory hasn't run yet.
        var stored = JsonConvert.DeserializeObject<RatingSaveData>(serializedData, JsonSettings)
            ?? throw new JsonException("The saved data has no rating history");
        LoadHistory(stored.RatingHistory);
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.RatingSaveData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestoreRatingSaveData saved) return ConversionResult.InvalidData("RatingSaveData is not of expected type");
        // A null record is passed on as null rather than dropped, so that LoadHistory counts it as
        // skipped. A missing list loads as an empty history.
        LoadHistory(saved.RatingHistory?.Select(static record => record == null ? null : FromRecord(record)));
        return ConversionResult.Success();
    }

    protected override RatingSaveData CreateEmptyData() => new();

    private static FirestoreRatingInteraction ToRecord(RatingInteraction interaction) => new()
    {
        Level = interaction.Level,
        InteractionType = interaction.InteractionType.ToString(),
        RatingData = new()
        {
            Stars = interaction.RatingData.Stars,
            Feedback = interaction.RatingData.Feedback,
            NativePromptTriggered = interaction.RatingData.NativePromptTriggered,
        },
        InteractionTime = Timestamp.From(interaction.InteractionTime),
        SessionNumber = interaction.SessionNumber,
    };

    private static RatingInteraction FromRecord(FirestoreRatingInteraction record)
    {
        // Compares with the name that ToRecord writes. Any other text, or null, is read as
        // Cancelled.
        var isRated = record.InteractionType == nameof(RatingInteractionType.Rated);
        var rating = record.RatingData;
        return new(
            record.Level,
            isRated ? RatingInteractionType.Rated : RatingInteractionType.Cancelled,
            rating == null ? RatingData.None : new(rating.Stars, rating.Feedback, rating.NativePromptTriggered),
            record.InteractionTime.ToDateTime(),
            record.SessionNumber);
    }

    /// <summary>Returns the interaction with its values limited to their valid ranges.</summary>
    private static RatingInteraction Correct(RatingInteraction interaction)
    {
        var rating = interaction.RatingData ?? RatingData.None;
        var time = interaction.InteractionTime;
        var now = GameClock.UtcNow;
        // A time ahead of the clock becomes now, and one that is too early, such as a default
        // DateTime, is raised to the limit. Stars are limited in the same way below: 7 becomes 5,
        // and -2 becomes 0.
        if (time > now) time = now;
        else if (time < EarliestPlausibleTime) time = EarliestPlausibleTime;
        return interaction with
        {
            RatingData = rating with { Stars = Math.Clamp(rating.Stars, 0, MaxStars), Feedback = rating.Feedback ?? "" },
            InteractionTime = time,
            SessionNumber = Math.Max(0, interaction.SessionNumber),
        };
    }

    /// <summary>Loads the valid entries of a stored history.</summary>
    private void LoadHistory(IEnumerable<RatingInteraction?>? stored)
    {
        // Copied once, because the sequence may be a lazy query and both its entries and its count
        // are needed.
        var entries = (stored ?? []).ToArray();
        var validEntries = entries.OfType<RatingInteraction>().Where(static interaction => interaction.Level > 0);
        _data = new() { RatingHistory = [.. validEntries.Select(Correct)] };
        // With five stored entries, one of them null and one at level 0, three are kept and two
        // reported as skipped.
        var skipped = entries.Length - _data.RatingHistory.Count;
        var skippedNote = skipped > 0 ? $" ({skipped} skipped due to errors)" : "";
        Log.Info($"{LogPrefix} Successfully loaded {_data.RatingHistory.Count} rating interactions{skippedNote}");
    }

    private void Record(RatingInteraction interaction)
    {
        // The entry has to be in the list, and the data marked dirty, before the save is
        // scheduled.
        History.Add(interaction);
        MarkAsDirty();
        Saves.ScheduleSave();
    }
}
