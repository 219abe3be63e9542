/*
 * Builds the events for the steps of the rating dialog, from its appearance to its end. The caller
 * fills in the record of a step and passes it to the event's constructor, which calls
 * SetParameters. That method hands the record and the step's own values to Build, which puts the
 * level and session numbers first. Optional star ratings are left out when they are null, while
 * other values are passed on as they are. The constants at the end supply texts for the string
 * properties of the records.
 */
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>
/// Reported at a step in the dialog that asks the player to rate the game. Each step has a record with its data, which SetParameters converts to the parameters
/// of the event.
/// </summary>
public abstract class BaseRatingEvent(string eventName, ParameterMap parameters) : AnalyticEvent(eventName, parameters)
{
    /// <summary>Adds the data that all steps report.</summary>
    protected static void AddCommonParameters(ParameterMap parameters, int levelNumber, int sessionNumber)
    {
        parameters[Parameter.LevelNumber] = levelNumber;
        parameters[Parameter.SessionNumber] = sessionNumber;
    }

    /// <summary>Returns the data that all steps report, followed by the values of this step.</summary>
    private protected static ParameterMap Build(RatingEventData data, params ReadOnlySpan<(string Key, object? Value)> stepValues)
    {
        // A new map for each call, so that events don't share their parameters.
        ParameterMap parameters = [];
        AddCommonParameters(parameters, data.LevelNumber, data.SessionNumber);
        // The values keep the order in which the caller lists them. Null values aren't filtered
        // out here, so a step that wants to omit one must not pass it.
        foreach (var (key, value) in stepValues) parameters[key] = value;
        return parameters;
    }
}

/// <summary>The data that every step of the rating dialog reports.</summary>
public abstract record RatingEventData
{
    /// <summary>
    /// Stays 0 if the caller doesn't set it, and is then reported as 0, because AddCommonParameters
    /// has no check. The same goes for SessionNumber.
    /// </summary>
    public int LevelNumber { get; set; }
    public int SessionNumber { get; set; }
}

/// <summary>
/// The name of the event is a literal in the call of the base constructor, as for the other steps.
/// </summary>
public sealed class RatingPopupAppearedEvent(ParameterMap parameters) : BaseRatingEvent("rating_popup_appeared", parameters)
{
    /// <summary>
    /// The values are read once, here. Changing the record afterwards doesn't change the event.
    /// </summary>
    public RatingPopupAppearedEvent(RatingPopupAppearedData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(RatingPopupAppearedData data) => Build(data, (Parameter.TotalPreviousPopupsShown, data.TotalPreviousPopupsShown));
}

public sealed record RatingPopupAppearedData : RatingEventData
{
    public int TotalPreviousPopupsShown { get; set; }
}

public sealed class RatingPopupDismissedEvent(ParameterMap parameters) : BaseRatingEvent("rating_popup_dismissed", parameters)
{
    public RatingPopupDismissedEvent(RatingPopupDismissedData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(RatingPopupDismissedData data) =>
        Build(data, (Parameter.TimeSpentOnPopup, data.TimeSpentOnPopup), (Parameter.DismissalMethod, data.DismissalMethod));
}

public sealed record RatingPopupDismissedData : RatingEventData
{
    /// <summary>In seconds.</summary>
    public float TimeSpentOnPopup { get; set; }
    /// <summary>
    /// Plain text that isn't checked. RatingAnalyticsConstants.DismissalMethod has a value for it.
    /// </summary>
    public string? DismissalMethod { get; set; }
}

public sealed class RatingStarSelectedEvent(ParameterMap parameters) : BaseRatingEvent("rating_star_selected", parameters)
{
    public RatingStarSelectedEvent(RatingStarSelectedData data) : this(SetParameters(data)) { }

    /// <summary>
    /// The pattern matches only if there is a previous rating. A first choice of 3 stars reports
    /// just that 3, and a change to 5 reports 5 together with the previous 3. A previous rating of
    /// 0 would be reported, because only null is left out.
    /// </summary>
    public static ParameterMap SetParameters(RatingStarSelectedData data) => data.PreviousStarRating is { } previous
        ? Build(data, (Parameter.StarRating, data.StarRating), (Parameter.PreviousStarRating, previous))
        : Build(data, (Parameter.StarRating, data.StarRating));
}

public sealed record RatingStarSelectedData : RatingEventData
{
    public int StarRating { get; set; }
    /// <summary>
    /// Null if no star was selected before.
    /// </summary>
    public int? PreviousStarRating { get; set; }
}

public sealed class RatingFeedbackSubmittedEvent(ParameterMap parameters) : BaseRatingEvent("rating_feedback_submitted", parameters)
{
    public RatingFeedbackSubmittedEvent(RatingFeedbackSubmittedData data) : this(SetParameters(data)) { }

    /// <summary>
    /// The text and its length are reported independently: the length isn't calculated from the
    /// text.
    /// </summary>
    public static ParameterMap SetParameters(RatingFeedbackSubmittedData data) =>
        Build(data, (Parameter.StarRating, data.StarRating), (Parameter.FeedbackText, data.FeedbackText), (Parameter.FeedbackLength, data.FeedbackLength));
}

public sealed record RatingFeedbackSubmittedData : RatingEventData
{
    public int StarRating { get; set; }
    public string? FeedbackText { get; set; }
    /// <summary>
    /// The caller must set this along with FeedbackText, or it is reported as 0.
    /// </summary>
    public int FeedbackLength { get; set; }
}

public sealed class RatingNativePromptTriggeredEvent(ParameterMap parameters) : BaseRatingEvent("rating_native_prompt_triggered", parameters)
{
    public RatingNativePromptTriggeredEvent(RatingNativePromptTriggeredData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(RatingNativePromptTriggeredData data) => Build(data, (Parameter.Platform, data.Platform));
}

public sealed record RatingNativePromptTriggeredData : RatingEventData
{
    public string? Platform { get; set; }
}

public sealed class RatingFlowCompletedEvent(ParameterMap parameters) : BaseRatingEvent("rating_flow_completed", parameters)
{
    public RatingFlowCompletedEvent(RatingFlowCompletedData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(RatingFlowCompletedData data)
    {
        // These three values are reported however the dialog ended, even if a text is null.
        var parameters = Build(
            data,
            (Parameter.CompletionType, data.CompletionType),
            (Parameter.TotalTimeInFlow, data.TotalTimeInFlow),
            (Parameter.FinalOutcome, data.FinalOutcome));
        // Added separately because the dialog can end without a rating. The key is then missing,
        // so that it can't be mistaken for a rating of 0.
        if (data.StarRating is { } stars) parameters[Parameter.StarRating] = stars;
        return parameters;
    }
}

public sealed record RatingFlowCompletedData : RatingEventData
{
    /// <summary>
    /// One of the values in RatingAnalyticsConstants.CompletionType.
    /// </summary>
    public string? CompletionType { get; set; }

    /// <summary>In seconds.</summary>
    public float TotalTimeInFlow { get; set; }
    /// <summary>
    /// One of the values in RatingAnalyticsConstants.FinalOutcome.
    /// </summary>
    public string? FinalOutcome { get; set; }
    public int? StarRating { get; set; }
}

/// <summary>The possible values in the rating events.</summary>
public static class RatingAnalyticsConstants
{
    public static class DismissalMethod
    {
        public const string CloseButton = "close_button";
    }

    public static class CompletionType
    {
        public const string Dismissed = "dismissed";
        public const string Rated = "rated";
    }

    /// <summary>
    /// These texts are what is reported, so changing one splits the data into old and new values.
    /// </summary>
    public static class FinalOutcome
    {
        public const string NativePromptShown = "native_prompt_shown";
        public const string FeedbackSubmitted = "feedback_submitted";
        public const string Cancelled = "cancelled";

        /// <summary>The player gave five stars, but the store's own prompt wasn't available.</summary>
        public const string NativePromptFailed = "native_prompt_failed";

        /// <summary>
        /// Covers only the case in which the store's prompt was tried: true gives
        /// "native_prompt_shown" and false "native_prompt_failed". The other two outcomes must be
        /// chosen directly.
        /// </summary>
        public static string Of(bool isPromptShown) => isPromptShown ? NativePromptShown : NativePromptFailed;
    }
}
