/*
 * Decides whether to ask for a rating after a level, and takes one request at a time from popup to
 * result. TryRequestRating creates the request in _request, SubmitRating or CancelRating answers
 * it, Complete tracks the result and closes the popup, and OnPopupClosed clears _request and lets
 * the caller continue. Fewer than five stars complete the request at once, while five first go
 * through the platform's review prompt.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.StandIns;
using Varnolo.Match.Session;
using Varnolo.Players.Sessions;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Rating;

/// <inheritdoc cref="IRatingService"/>
internal sealed partial class RatingService(IRatingPlatform platform) : BaseService(autoInitialize: true), IRatingService
{
    /// <summary>
    /// Also the score that opens the platform's prompt. RatingSaveDataProvider has its own limit of
    /// 5 and refuses to record higher ratings, so the two must agree.
    /// </summary>
    private const int MaxStars = 5;

    [Injected] private partial IRatingConfigProvider RatingConfigProvider { get; }
    [Injected] private partial IRatingSaveDataProvider RatingSaveDataProvider { get; }
    [Injected] private partial ISessionDataProvider SessionDataProvider { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    private Request? _request;

    /// <summary>
    /// True only from TryRequestRating until OnPopupClosed; it says nothing about earlier requests.
    /// </summary>
    public bool HasAsked => _request != null;

    private static double Now => Stage.Current.Clock.UnscaledTime;

    /// <summary>
    /// With request levels 5, 12 and 20 and a history of level 5, level 12 qualifies, as 1 is less
    /// than 3. Once cancelled there, it no longer does. The count limits requests even after the
    /// configured levels change: a history of three other levels blocks all three new ones.
    /// </summary>
    public bool ShouldRequestReview(int currentLevel) =>
        !RatingSaveDataProvider.HasSubmittedFiveStarRating()
        && RatingConfigProvider.Data.RatingRequestLevels.Contains(currentLevel)
        && !RatingSaveDataProvider.HasShownRatingAtLevel(currentLevel)
        && RatingSaveDataProvider.GetLevelsWherePopupShown().Count < RatingConfigProvider.Data.RatingRequestLevels.Count;

    public void TryRequestRating(int currentLevel, Action? onComplete)
    {
        // Initialized is checked first because the later checks read loaded data. A refused caller
        // continues immediately, and a request that is already open keeps its own callback.
        if (!Initialized || _request != null || !UIService.HasView(PopupMenu.RateUs) || !ShouldRequestReview(currentLevel))
        {
            onComplete?.Invoke();
            return;
        }
        var request = new Request(currentLevel, SessionDataProvider.GetSessionCount(), StartTime: Now, OnClosed: onComplete);
        _request = request;
        var previousPopups = RatingSaveDataProvider.GetLevelsWherePopupShown().Count;
        Tracking.Track(() => new RatingPopupAppearedEvent(new RatingPopupAppearedData
        {
            LevelNumber = request.Level,
            SessionNumber = request.Session,
            TotalPreviousPopupsShown = previousPopups,
        }));
        UIService.ShowPopup(PopupMenu.RateUs);
    }

    public void OnStarSelected(int stars, int? previousStars)
    {
        if (_request is not { } request)
        {
            Log.Error("[RatingService] OnStarSelected called without active rating session");
            return;
        }
        Tracking.Track(() => new RatingStarSelectedEvent(new RatingStarSelectedData
        {
            LevelNumber = request.Level,
            SessionNumber = request.Session,
            StarRating = stars,
            PreviousStarRating = previousStars,
        }));
    }

    public void SubmitRating(int stars, string? feedback)
    {
        var request = _request;
        if (request == null || request.IsAnswered)
        {
            Log.Error("[RatingService] SubmitRating called without active rating session");
            return;
        }
        // Set before anything else happens, so that a second submit or a cancel is refused while
        // the platform's prompt is still open.
        request.IsAnswered = true;
        // Recorded before the prompt is requested, so the flag says that five stars were given,
        // not that a review was completed.
        RatingSaveDataProvider.RecordRatingInteraction(request.Level, stars, feedback, nativePromptTriggered: stars == MaxStars, request.Session);
        if (!string.IsNullOrEmpty(feedback))
        {
            Tracking.Track(() => new RatingFeedbackSubmittedEvent(new RatingFeedbackSubmittedData
            {
                LevelNumber = request.Level, SessionNumber = request.Session, StarRating = stars, FeedbackText = feedback, FeedbackLength = feedback.Length,
            }));
        }
        if (stars < MaxStars)
        {
            Complete(request, RatingAnalyticsConstants.CompletionType.Rated, RatingAnalyticsConstants.FinalOutcome.FeedbackSubmitted, stars);
            return;
        }
        Tracking.Track(() => new RatingNativePromptTriggeredEvent(new RatingNativePromptTriggeredData
        {
            LevelNumber = request.Level,
            SessionNumber = request.Session,
            Platform = platform.Name,
        }));
        // The callback uses the captured request, because _request may be null or a newer one by
        // the time the result arrives.
        platform.RequestReview(result => Complete(
            request, RatingAnalyticsConstants.CompletionType.Rated, RatingAnalyticsConstants.FinalOutcome.Of(result == ReviewResult.Completed), stars));
    }

    public void CancelRating()
    {
        var request = _request;
        if (request == null || request.IsAnswered)
        {
            Log.Warning("[RatingService] CancelRating called without active rating session");
            return;
        }
        request.IsAnswered = true;
        RatingSaveDataProvider.RecordCancelledInteraction(request.Level, request.Session);
        Tracking.Track(() => new RatingPopupDismissedEvent(new RatingPopupDismissedData
        {
            LevelNumber = request.Level, SessionNumber = request.Session, TimeSpentOnPopup = (float)(Now - request.StartTime),
            DismissalMethod = RatingAnalyticsConstants.DismissalMethod.CloseButton,
        }));
        Complete(request, RatingAnalyticsConstants.CompletionType.Dismissed, RatingAnalyticsConstants.FinalOutcome.Cancelled, stars: null);
    }

    public void OnPopupClosed()
    {
        var request = _request;
        // Cleared before the callback runs, so that the callback can start a new request.
        _request = null;
        request?.OnClosed?.Invoke();
    }

    protected override Task OnInitialize() =>
        Task.WhenAll(RatingConfigProvider.Initialize(), RatingSaveDataProvider.Initialize(), SessionDataProvider.Initialize());

    /// <summary>
    /// Request is a record, so the comparison below is by value; the start time helps to tell apart
    /// two requests for the same level.
    /// </summary>
    private void Complete(Request request, string type, string outcome, int? stars)
    {
        Tracking.Track(() => new RatingFlowCompletedEvent(new RatingFlowCompletedData
        {
            LevelNumber = request.Level, SessionNumber = request.Session, CompletionType = type, TotalTimeInFlow = (float)(Now - request.StartTime),
            FinalOutcome = outcome, StarRating = stars,
        }));
        // The player may already have closed the popup while the store's own prompt was open.
        if (_request == request) UIService.GoBackPopup();
    }

    /// <summary>A request for a rating, which lasts until its popup is closed.</summary>
    private sealed record Request(int Level, int Session, double StartTime, Action? OnClosed)
    {
        public bool IsAnswered { get; set; }
    }
}
