/*
 * Plays through the rating popup on a complete match screen, from the request to the stored
 * history, and then puts that history through both storage formats. A request ends in its
 * callback, either at once when no question is due or after the popup has closed, so the running
 * callback count shows which of the two happened. The steps of the long test build on each other,
 * since each answer affects later requests.
 */
using Newtonsoft.Json;
using Stagix;
using Varnolo.LiveOps.Rating;
using Varnolo.Match.Session;
using Varnolo.Save.Data;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Popups;

public sealed class RatingTests : IDisposable
{
    private readonly MatchScreen _screen = new();
    private int _callbackCount;

    private IRatingService Rating => _screen.Get<IRatingService>();
    /// <summary>
    /// The cast gives access to the conversion methods and the list of interactions that the test
    /// needs.
    /// </summary>
    private RatingSaveDataProvider History => (RatingSaveDataProvider)_screen.Get<IRatingSaveDataProvider>();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void Players_are_asked_for_a_rating_until_they_give_five_stars()
    {
        _screen.Host.Run(Rating.Initialize);
        // The count is checked without running the stage, so this request calls back immediately
        // instead of opening a popup.
        Rating.TryRequestRating(14, () => _callbackCount++);
        Assert.Equal(1, _callbackCount);

        _screen.Popup<RateUsPopup>().AreAnswersRead = true;
        Ask(18);
        // The index starts at zero, so this gives three stars. The first press of the main button
        // then leaves the popup open for a comment, and the second one sends it.
        Tap(2);
        _screen.Tap<RateUsPopup, MainButton>();
        _screen.Host.Run(.5f);
        Assert.Equal(PopupMenu.RateUs, _screen.Get<UIService>().CurrentPopup);
        _screen.Popup<RateUsPopup>().Node.GetBelow<TextField>()!.OnText("More boards");
        _screen.Tap<RateUsPopup, MainButton>();
        _screen.Await(() => _callbackCount == 2);
        // Asking again at a level that has been answered calls back at once.
        Rating.TryRequestRating(18, () => _callbackCount++);
        Assert.Equal(3, _callbackCount);

        Ask(40);
        _screen.Host.Stage.Input.GoBack();
        _screen.Await(() => _callbackCount == 4);

        Ask(80);
        Tap(4);
        _screen.Tap<RateUsPopup, MainButton>();
        _screen.Await(() => _callbackCount == 5);
        // After five stars, even a much higher level opens no popup.
        Rating.TryRequestRating(150, () => _callbackCount++);
        Assert.Equal(6, _callbackCount);
        Assert.Equal(["18 Rated 3 More boards", "40 Cancelled 0 ", "80 Rated 5 "], Describe());

        // Both storage formats keep everything, and invalid data changes nothing.
        var json = History.SerializeToString();
        var cloud = (FirestoreRatingSaveData)History.ConvertToCloudFirestore();
        var interactions = History.GetAllInteractions();
        Assert.ThrowsAny<JsonException>(() => History.DeserializeFromString("{\"ratingHistory\": 5}"));
        Assert.Equal(interactions, History.GetAllInteractions());
        History.DeserializeFromString(json);
        Assert.Equal(interactions, History.GetAllInteractions());
        // Level 0 makes the first entry invalid, so it is dropped. The 9 stars of the second are
        // limited to 5, which leaves "40 Cancelled 5 ".
        cloud.RatingHistory[0].Level = 0;
        cloud.RatingHistory[1].RatingData.Stars = 9;
        History.ConvertFromCloudFirestore(new GameState { RatingSaveData = cloud });
        Assert.Equal(["40 Cancelled 5 ", "80 Rated 5 "], Describe());
        // This entry has no time, and reading it yields a date in 2020 instead of failing.
        History.DeserializeFromString("""{"ratingHistory": [{"level": 7, "interactionType": 1, "sessionNumber": 2}]}""");
        Assert.Equal(7, History.GetLastInteraction()!.Level);
        Assert.Equal(2020, History.GetLastInteraction()!.InteractionTime.Year);
    }

    [Fact]
    public void Testers_can_answer_a_popup_that_they_have_opened()
    {
        var ui = _screen.Get<UIService>();
        // The popup is opened without a request from the rating service, so the answer closes it
        // but leaves no entry in the history.
        ui.ShowPopup(PopupMenu.RateUs);
        _screen.AwaitPopup<RateUsPopup>(PopupMenu.RateUs);
        Tap(4);
        _screen.Tap<RateUsPopup, MainButton>();
        _screen.Await(() => ui.CurrentPopup == PopupMenu.None);
        Assert.Empty(History.GetAllInteractions());
    }

    /// <summary>
    /// Without feedback a line ends in a space, as in "80 Rated 5 ".
    /// </summary>
    private IEnumerable<string> Describe() =>
        from interaction in History.GetAllInteractions()
        let rating = interaction.RatingData
        select $"{interaction.Level} {interaction.InteractionType} {rating.Stars} {rating.Feedback}";

    private void Ask(int level)
    {
        Rating.TryRequestRating(level, () => _callbackCount++);
        _screen.AwaitPopup<RateUsPopup>(PopupMenu.RateUs);
    }

    /// <summary>
    /// Stars count from zero, and ElementAt throws if the popup has too few of them.
    /// </summary>
    private void Tap(int star) =>
        _screen.Host.Tap(_screen.Popup<RateUsPopup>().Node.AllBelow<Stagix.Button>().Where(static button => button.Node.Name == "Star").ElementAt(star).Node);
}
