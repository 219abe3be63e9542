/*
 * Checks that menu tabs and their pages stay in step. One test drives a MenuManager inside the
 * main scene and counts how often the home page opens, while the other shows a single tab whose
 * page is already the default of its book. The nested Tabs class builds the node tree for the
 * first test: an outer book holds the menu page, which holds the inner book with the pages of the
 * tabs.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Tests.Shelf;

public sealed class MenuManagerTests
{
    [Fact]
    public void Selecting_a_tab_twice_opens_its_page_once_and_highlights_the_tab()
    {
        using var screen = new MatchScreen();
        var menu = new Tabs();
        screen.Host.Stage.Scenes.Find(MainScene.BuildIndex)!.Add(menu.Node);
        screen.Host.Step();
        menu.Manager.Init();
        var opened = 0;
        menu.Manager.OnHomeMenuOpen += () => opened++;

        // The store opens first so that going home is a real change of page. The two calls in a
        // row cover a repeat before the stage has stepped, and the third covers a repeat once the
        // page is open.
        menu.Manager.GoToMainStorePage("test");
        screen.Host.Run(2);
        menu.Manager.GoToHomePage("test");
        menu.Manager.GoToHomePage("test");
        screen.Host.Run(2);
        menu.Manager.GoToHomePage("test");
        screen.Host.Run(2);

        Assert.Equal(1, opened);
        // The third mark belongs to tabs[2], the HomeToggleButton.
        Assert.Equal([false, false, true, false, false], menu.Marks);
    }

    [Fact]
    public void The_tab_of_an_open_page_starts_with_its_selected_look()
    {
        using var host = new HeadlessHost();
        var page = new Page();
        var look = new Animatable();
        var highlight = new Group();
        var bar = new Stagenode("Tabs");
        var tab = new ToggleButtonAnimatable
        {
            ToggleSetParent = bar, Page = page, UnlockedAnimatable = look, ActivateAnimation = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, .2f))),
        };
        bar.Add(new Stagenode("Tab") { new Button(), tab, new Stagenode("Look") { highlight, look } });
        host.Stage.Scenes.Show("Menu", new Stagenode("Book") { new Book { DefaultPage = page }, new Stagenode("Page") { page } }, bar);
        // One second outlasts the .2 seconds of the activation clip, which ends at alpha 1.
        host.Run(1);
        Assert.True(tab.IsChosen);
        Assert.Equal(1, highlight.Alpha);
    }

    /// <summary>Five tabs with a page each.</summary>
    private sealed class Tabs
    {
        private readonly Picture[] _marks = [.. Enumerable.Range(0, 5).Select(static _ => new Picture())];

        public Tabs()
        {
            // The sixth page has no tab. As the default page of the inner book, it lets the menu
            // start without the page of a tab being open.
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
            // The selectors are collected from the bar after the tabs have been added to it,
            // including those below inactive nodes.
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
}
