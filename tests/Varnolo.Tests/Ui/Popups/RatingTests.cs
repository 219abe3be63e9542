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
    private int _wentOn;

    private IRatingService Rating => _screen.Get<IRatingService>();
    private RatingSaveDataProvider History => (RatingSaveDataProvider)_screen.Get<IRatingSaveDataProvider>();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void Players_are_asked_for_a_rating_until_they_give_five_stars()
    {
        _screen.Host.Run(Rating.Initialize);
        Rating.TryRequestRating(14, () => _wentOn++);
        Assert.Equal(1, _wentOn);

        Ask(18);
        _screen.Popup<RateUsPopup>().IsRead = true;
        Tap(2);
        _screen.Tap<RateUsPopup, MainButton>();
        _screen.Host.Run(.5f);
        Assert.Equal(PopupMenu.RateUs, _screen.Get<UIService>().CurrentPopup);
        _screen.Popup<RateUsPopup>().Node.GetBelow<TextField>()!.OnText("More boards");
        _screen.Tap<RateUsPopup, MainButton>();
        _screen.Await(() => _wentOn == 2);
        Rating.TryRequestRating(18, () => _wentOn++);
        Assert.Equal(3, _wentOn);

        Ask(40);
        _screen.Host.Stage.Input.GoBack();
        _screen.Await(() => _wentOn == 4);

        Ask(80);
        Tap(4);
        _screen.Tap<RateUsPopup, MainButton>();
        _screen.Await(() => _wentOn == 5);
        Rating.TryRequestRating(150, () => _wentOn++);
        Assert.Equal(6, _wentOn);
        Assert.Equal(["18 Rated 3 More boards", "40 Cancelled 0 ", "80 Rated 5 "], Describe());

        // Both storage formats keep everything, and invalid data changes nothing.
        var text = History.SerializeToString();
        var cloud = (FirestoreRatingSaveData)History.ConvertToCloudFirestore();
        var before = History.GetAllInteractions();
        Assert.ThrowsAny<JsonException>(() => History.DeserializeFromString("{\"ratingHistory\": 5}"));
        Assert.Equal(before, History.GetAllInteractions());
        History.DeserializeFromString(text);
        Assert.Equal(before, History.GetAllInteractions());
        cloud.RatingHistory[0].Level = 0;
        cloud.RatingHistory[1].RatingData.Stars = 9;
        History.ConvertFromCloudFirestore(new GameState { RatingSaveData = cloud });
        Assert.Equal(["40 Cancelled 5 ", "80 Rated 5 "], Describe());
        History.DeserializeFromString("""{"ratingHistory": [{"level": 7, "interactionType": 1, "sessionNumber": 2}]}""");
        Assert.Equal((7, 2020), (History.GetLastInteraction()!.Level, History.GetLastInteraction()!.InteractionTime.Year));
    }

    private IEnumerable<string> Describe() =>
        History.GetAllInteractions().Select(static it => $"{it.Level} {it.InteractionType} {it.RatingData.Stars} {it.RatingData.Feedback}");

    private void Ask(int level)
    {
        Rating.TryRequestRating(level, () => _wentOn++);
        _screen.AwaitPopup<RateUsPopup>(PopupMenu.RateUs);
    }

    private void Tap(int star) =>
        _screen.Host.Tap(_screen.Popup<RateUsPopup>().Node.AllBelow<Stagix.Button>().Where(static button => button.Node.Name == "Star").ElementAt(star).Node);
}
