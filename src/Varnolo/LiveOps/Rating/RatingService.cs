using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players.Sessions;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Rating;

/// <inheritdoc cref="IRatingService"/>
public sealed class RatingService(IRatingPlatform platform) : BaseService(autoInitialize: true), IRatingService
{
    private const int MostStars = 5;

    private IRatingConfigProvider _ratingConfigProvider = null!;
    private IRatingSaveDataProvider _ratingSaveDataProvider = null!;
    private ISessionDataProvider _sessionDataProvider = null!;
    private UIService _uiService = null!;
    private VarnoloTrackingServiceManager _trackingServiceManager = null!;
    private Request? _request;

    private static double Now => Stage.Current.Clock.UnscaledTime;

    public bool ShouldRequestReview(int currentLevel) =>
        !_ratingSaveDataProvider.HasSubmittedFiveStarRating()
        && _ratingConfigProvider.Data.RatingRequestLevels.Contains(currentLevel)
        && !_ratingSaveDataProvider.HasShownRatingAtLevel(currentLevel)
        && _ratingSaveDataProvider.GetLevelsWherePopupShown().Count < _ratingConfigProvider.Data.RatingRequestLevels.Count;

    public void TryRequestRating(int currentLevel, Action? onComplete)
    {
        if (!Initialized || _request != null || !_uiService.HasView(PopupMenu.RateUs) || !ShouldRequestReview(currentLevel))
        {
            onComplete?.Invoke();
            return;
        }
        var request = _request = new(currentLevel, _sessionDataProvider.GetSessionCount(), Now, onComplete);
        var earlier = _ratingSaveDataProvider.GetLevelsWherePopupShown().Count;
        _trackingServiceManager.Track(() => new RatingPopupAppearedEvent(new RatingPopupAppearedData { LevelNumber = request.Level, SessionNumber = request.Session, TotalPreviousPopupsShown = earlier }));
        _uiService.ShowPopup(PopupMenu.RateUs);
    }

    public void OnStarSelected(int stars, int? previousStars)
    {
        if (_request is not { } request) Log.Error("[RatingService] OnStarSelected called without active rating session");
        else _trackingServiceManager.Track(() => new RatingStarSelectedEvent(new RatingStarSelectedData { LevelNumber = request.Level, SessionNumber = request.Session, StarRating = stars, PreviousStarRating = previousStars }));
    }

    public void SubmitRating(int stars, string? feedback)
    {
        if (_request is not { IsAnswered: false } request)
        {
            Log.Error("[RatingService] SubmitRating called without active rating session");
            return;
        }
        request.IsAnswered = true;
        _ratingSaveDataProvider.RecordRatingInteraction(request.Level, stars, feedback, nativePromptTriggered: stars == MostStars, request.Session);
        if (!string.IsNullOrEmpty(feedback))
        {
            _trackingServiceManager.Track(() => new RatingFeedbackSubmittedEvent(new RatingFeedbackSubmittedData
            {
                LevelNumber = request.Level, SessionNumber = request.Session, StarRating = stars, FeedbackText = feedback, FeedbackLength = feedback.Length,
            }));
        }
        if (stars < MostStars)
        {
            Complete(request, RatingAnalyticsConstants.CompletionType.Rated, RatingAnalyticsConstants.FinalOutcome.FeedbackSubmitted, stars);
            return;
        }
        _trackingServiceManager.Track(() => new RatingNativePromptTriggeredEvent(new RatingNativePromptTriggeredData { LevelNumber = request.Level, SessionNumber = request.Session, Platform = platform.Name }));
        platform.RequestReview(result => Complete(request, RatingAnalyticsConstants.CompletionType.Rated, RatingAnalyticsConstants.FinalOutcome.Of(result == ReviewResult.Completed), stars));
    }

    public void CancelRating()
    {
        if (_request is not { IsAnswered: false } request)
        {
            Log.Warning("[RatingService] CancelRating called without active rating session");
            return;
        }
        request.IsAnswered = true;
        _ratingSaveDataProvider.RecordCancelledInteraction(request.Level, request.Session);
        _trackingServiceManager.Track(() => new RatingPopupDismissedEvent(new RatingPopupDismissedData
        {
            LevelNumber = request.Level, SessionNumber = request.Session, TimeSpentOnPopup = (float)(Now - request.Begun), DismissalMethod = RatingAnalyticsConstants.DismissalMethod.CloseButton,
        }));
        Complete(request, RatingAnalyticsConstants.CompletionType.Dismissed, RatingAnalyticsConstants.FinalOutcome.Cancelled, stars: null);
    }

    public void OnPopupClosed()
    {
        var request = _request;
        _request = null;
        request?.GoOn?.Invoke();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _ratingConfigProvider);
        dependencyResolver.Inject(out _ratingSaveDataProvider);
        dependencyResolver.Inject(out _sessionDataProvider);
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _trackingServiceManager);
    }

    protected override Task OnInitialize() => Task.WhenAll(_ratingConfigProvider.Initialize(), _ratingSaveDataProvider.Initialize(), _sessionDataProvider.Initialize());

    private void Complete(Request request, string type, string outcome, int? stars)
    {
        _trackingServiceManager.Track(() => new RatingFlowCompletedEvent(new RatingFlowCompletedData
        {
            LevelNumber = request.Level, SessionNumber = request.Session, CompletionType = type, TotalTimeInFlow = (float)(Now - request.Begun), FinalOutcome = outcome, StarRating = stars,
        }));
        if (_request == request) _uiService.GoBackPopup();
    }

    /// <summary>The popup as it is open now.</summary>
    private sealed record Request(int Level, int Session, double Begun, Action? GoOn)
    {
        public bool IsAnswered { get; set; }
    }
}
