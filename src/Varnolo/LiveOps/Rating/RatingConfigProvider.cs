using Varnolo.Config;

namespace Varnolo.LiveOps.Rating;

public sealed class RatingConfigData
{
    public int MaxRatingRequests { get; init; }

    /// <summary>The levels after which the player is asked for a rating.</summary>
    public List<int> RatingRequestLevels { get; init; } = [];
    public int FeedbackCharacterLimit { get; init; }
    public string FeedbackPlaceholderText { get; init; } = "";

    /// <summary>The text shown until the player selects a star. After that, the star's own text appears.</summary>
    public string InitialHeaderText { get; init; } = "";
    public List<string> RatingHeaderText { get; init; } = [];
}

public interface IRatingConfigProvider : IRemoteConfigDataProvider<RatingConfigData>
{
    /// <param name="index">0 for the first star.</param>
    string GetTextForStarRating(int index);
}

internal sealed class RatingConfigProvider : RemoteConfig<RatingConfigProvider, RatingConfigData>, IRatingConfigProvider
{
    private RatingConfigProvider() { }

    protected override string DataPath => "Data/Rating";
    protected override string RemoteConfigPath => "rating";

    public string GetTextForStarRating(int index) => Data.RatingHeaderText[index];
}
