using Stagix;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Rating;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player to rate the game. If they give fewer than five stars, it also asks what is missing, unless nobody would read the answer.</summary>
internal sealed partial class RateUsPopup : FreshPopup
{
    [Injected] private partial IRatingService RatingService { get; }
    [Injected] private partial IRatingConfigProvider RatingConfigProvider { get; }
    [Injected] private partial UIService UIService { get; }

    public RateUsPopup() => OnDismiss = ClosePopup;

    public override PopupMenu ViewType => PopupMenu.RateUs;

    /// <summary>Whether anybody reads the answers. They are part of the save, and only the server that the game was built for forwards them.</summary>
    internal bool AreAnswersRead { get; set; } = OnlineOptions.Current.OwnServer != null;

    protected override void DisableView()
    {
        base.DisableView();
        RatingService.OnPopupClosed();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var form = new RatingForm(RatingConfigProvider.Data, AreAnswersRead, ClosePopup);
        form.StarTapped += stars => OnStarSelected(form, stars);
        form.Submitted += SubmitRating;
        return form.Build();
    }

    private void OnStarSelected(RatingForm form, int stars)
    {
        if (RatingService.HasAsked && stars != form.Rating) RatingService.OnStarSelected(stars, previousStars: form.Rating);
        form.ShowRating(stars);
    }

    private void SubmitRating(int stars, string feedback)
    {
        if (RatingService.HasAsked) RatingService.SubmitRating(stars, feedback);
        else UIService.ClosePopup(ViewType);
    }

    private void ClosePopup()
    {
        if (RatingService.HasAsked) RatingService.CancelRating();
        else UIService.ClosePopup(ViewType);
    }
}
