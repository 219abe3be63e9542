/*
 * Checks that a `PlaceRecycler` fills only those of ten places that lie within the view, at the
 * top of the content and again at its bottom.
 */
using Stagix;
using Varnolo.Ui.Toolkit.Lists;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Tests.Ui.Toolkit;

public class PlaceRecyclerTests
{
    [Fact]
    public void Only_visible_places_in_a_scroll_view_hold_an_element()
    {
        using var host = new HeadlessHost();
        // Place i is centred at 450 − 100·i in a content that reaches from 500 to −500. The view
        // is 300 high, so at the top it shows 500 to 200 with places 0 to 2 at 450, 350 and 250.
        var places = Enumerable.Range(0, 10)
            .Select(static i => new Stagenode($"Place {i}", Rect.Around(0, 450 - 100 * i, 80, 80)) { new PlaceRecyclerElementHolder() })
            .ToArray();
        var recycler = new PlaceRecycler
        {
            DefaultMold = new(static () => new("Thing", Rect.Around(0, 0, 60, 60)) { new PlaceRecyclerElement() }),
            RecycleWithDefaultAdapter = true,
        };
        var content = new Stagenode("Content", Rect.Around(0, 0, 100, 1000)) { recycler, places };
        var view = new ScrollView { Content = content };
        host.Stage.Scenes.Show("Test", new Stagenode("Pool") { new Pool() }, new Stagenode("View", Rect.Around(0, 0, 100, 300)) { view, content });
        host.Step(3);
        Assert.Equal([0, 1, 2], Filled());

        // The position 0 is the lower end: −200 to −500 is visible, with places 7 to 9 at −250,
        // −350 and −450.
        view.NormalizedPosition = new(0, 0);
        host.Step(3);
        Assert.Equal([7, 8, 9], Filled());

        IEnumerable<int> Filled() => places.Index()
            .Where(static place => place.Item.Get<PlaceRecyclerElementHolder>()!.CurrentRecyclerElement != null)
            .Select(static place => place.Index);
    }
}
