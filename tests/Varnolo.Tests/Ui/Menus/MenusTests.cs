using Stagix;
using Varnolo.App;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Events;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Tests.Ui.Menus;

public class MenusTests
{
    [Fact]
    public void A_tab_opens_its_page_once_and_is_marked()
    {
        using var screen = new MatchScreen();
        var menu = new Tabs();
        screen.Host.Stage.Scenes.Find(MainScene.BuildIndex)!.Add(menu.Node);
        screen.Host.Step();
        menu.Manager.Init();
        var opened = 0;
        menu.Manager.OnHomeMenuOpen += () => opened++;

        menu.Manager.GoToMainStorePage("test");
        screen.Host.Run(2);
        menu.Manager.GoToHomePage("test");
        menu.Manager.GoToHomePage("test");
        screen.Host.Run(2);
        menu.Manager.GoToHomePage("test");
        screen.Host.Run(2);

        Assert.Equal(1, opened);
        Assert.Equal([false, false, true, false, false], menu.Marks);

        Assert.IsType<OrbBarView>(UIManager.Instance!.StarReceivers[0]);
        Assert.Equal(2, UIManager.Instance.StarReceivers.Length);
    }

    [Fact]
    public void An_access_point_is_there_while_its_event_runs_and_has_been_seen()
    {
        using var host = new HeadlessHost();
        var events = new Events();
        var manager = new AccessPointManager();
        var offer = new Offer();
        var registry = new ServiceRegistry();
        registry.RegisterService<ILiveOpsService>(events);
        registry.RegisterService<ILiveEventDataProvider>(events);
        manager.ResolveDependencies(registry.Resolver);
        manager.Setup([offer], []);

        manager.UpdateAccessPoints();
        Assert.Null(offer.End);
        events.Running = new(LiveEventType.NoAds, "weekend", DateTime.MaxValue, default);
        manager.UpdateAccessPoints();
        Assert.Null(offer.End);
        manager.DisplayForFirstTime(LiveEventType.StarterPack, "weekend", DateTime.MaxValue);
        Assert.Null(offer.End);
        manager.DisplayForFirstTime(LiveEventType.NoAds, "weekend", DateTime.MaxValue);
        events.IsSeen = true;
        manager.UpdateAccessPoints();
        Assert.Equal(DateTime.MaxValue, offer.End);
        events.Running = default;
        manager.UpdateAccessPoints();
        Assert.Null(offer.End);
    }

    /// <summary>Five tabs over five pages.</summary>
    private sealed class Tabs
    {
        private readonly Picture[] _marks = [.. Enumerable.Range(0, 5).Select(static _ => new Picture())];

        public Tabs()
        {
            Page[] pages = [.. Enumerable.Range(0, 6).Select(static _ => new Page())];
            var bar = new Stagenode("Tabs");
            var book = new Book { DefaultPage = pages[5] };
            var outer = new Book();
            ToggleButtonAnimatable[] tabs =
            [
                .. _marks.Select((mark, i) =>
                {
                    var look = new Animatable();
                    var tab = new ToggleButtonAnimatable { ToggleSetParent = bar, Page = pages[i], UnlockedAnimatable = look };
                    bar.Add(new Stagenode($"Tab {i}")
                    {
                        new Button(),
                        tab,
                        new TabSelector { Selector = mark },
                        new Stagenode("Look") { look },
                        new Stagenode("Mark") { mark },
                    });
                    return tab;
                }),
            ];
            var menuPage = new Page();
            Manager = new()
            {
                MenuPage = menuPage, MenuBook = book, TabSelectors = [.. bar.AllBelow<TabSelector>(onlyActive: false)],
                LooksToggleButton = tabs[0], InventoryToggleButton = tabs[1], HomeToggleButton = tabs[2], PvpToggleButton = tabs[3],
                MainStoreToggleButton = tabs[4],
            };
            Node = new("Menu")
            {
                Manager, bar,
                new Stagenode("Outer")
                {
                    outer,
                    new Stagenode("Page") { menuPage, new Stagenode("Book") { book, pages.Select(static (page, i) => new Stagenode($"{i}") { page }) } },
                },
            };
        }

        public Stagenode Node { get; }
        public MenuManager Manager { get; }
        public IEnumerable<bool> Marks => _marks.Select(static mark => mark.Node.Active);
    }

    private sealed class Offer : AccessPointViewBase
    {
        public DateTime? End { get; private set; }
        public override LiveEventType Type => LiveEventType.NoAds;
        public override void Display(string variantID, DateTime endDateTime) => End = endDateTime;
        public override void Hide() => End = null;
    }

    private sealed class Events : ILiveOpsService, ILiveEventDataProvider
    {
        public LiveEventEndDate Running { get; set; }
        public bool IsSeen { get; set; }
        public bool AutoInitialize => false;

        public bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate liveEvent) =>
            GetVariantForLiveEventTypeNoCoolDown(Running.LiveEventType, out liveEvent);

        public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate liveEvent)
        {
            liveEvent = Running;
            return type != LiveEventType.None && Running.LiveEventType == type;
        }

        public bool HasLiveEventEverDisplayed(string? variantID, out DateTime firstDisplayTime)
        {
            firstDisplayTime = default;
            return IsSeen;
        }

        public void SetLiveEventFirstDisplay(LiveEventEndDate liveEventEndDate) => IsSeen = true;
        public void Reset() => IsSeen = false;
        public Task Initialize() => Task.CompletedTask;
        public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
    }
}
