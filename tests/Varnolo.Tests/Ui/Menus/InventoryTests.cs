/*
 * Gives items to a player and checks how the inventory menu shows, selects and uses them, and when
 * it stops drawing. Tests open the menu through UIService, wait until it is showing, and compare
 * Tiles, a text form of the item displays. Items may arrive before the menu opens or while it is
 * open, and both paths are covered. The private Tap helper also lets a short time pass, which
 * matters where a test is about the very first frame.
 */
using Stagix;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Menus;

/// <summary>Tests the inventory in the complete game by tapping.</summary>
public sealed class InventoryTests : IDisposable
{
    private readonly MatchScreen _screen = new();

    private PlayerProfile Player => _screen.Get<CharacterManager>().Player;
    private InventoryMenu Menu => _screen.Host.Stage.Scenes.FindFirst<InventoryMenu>()!;
    private MainButton UseButton => Menu.Node.GetBelow<MainButton>()!;
    /// <summary>
    /// Built anew on each read from the name, the amount and the selection, for example "Swap 2
    /// chosen".
    /// </summary>
    private string[] Tiles => [.. Menu.Node.AllBelow<InventoryItemDisplay>()
        .Select(static tile => $"{tile.Node.Name} {tile.Item.MultiWare.Amount}{(tile.Node.Get<SelectableDisplay>()!.Selected ? " chosen" : "")}")];

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void Enough_shards_can_be_turned_into_a_perk()
    {
        _screen.GiveItems("boost_swap_item", 2);
        _screen.GiveItems("boost_incinerate_item", 1);
        _screen.Get<UIService>().GoToMenu(GameMenu.Inventory);
        _screen.Await(() => Menu.IsShowing);
        // An item is chosen as soon as the menu opens, without a tap.
        Assert.Equal(["Swap 2 chosen", "Burn 1"], Tiles);
        // The items arrive while the menu is open: 2 + 3 gives 5 on the same tile, which must stay
        // chosen.
        _screen.GiveItems("boost_swap_item", 3);
        _screen.Host.Run(.1f);
        Assert.Equal(["Swap 5 chosen", "Burn 1"], Tiles);
        Tap("Burn");
        Assert.Equal(["Swap 5", "Burn 1 chosen"], Tiles);

        Tap("PERKS");
        Assert.Empty(Tiles);
        _screen.GiveItems("perk_take_ball_shard", 9);
        _screen.Host.Run(1);
        Assert.Equal(["Take one 9 chosen"], Tiles);
        // Nine shards aren't enough, so there is no main button to tap.
        Assert.Null(Menu.Node.GetBelow<MainButton>());

        // Now there are 9 + 3 = 12 shards, and the button appears. One tap yields the perk and
        // also puts it in the loadout, which leaves the button disabled.
        _screen.GiveItems("perk_take_ball_shard", 3);
        _screen.Host.Tap(UseButton.Node);
        _screen.Host.Run(.2f);
        Assert.Equal(["Take one 1 chosen"], Tiles);
        Assert.Equal("perk_take_ball", Player.Loadout.Perk?.ID);
        Assert.Equal("IN USE", $"{UseButton.Text}");
        Assert.False(UseButton.IsInteractable);
    }

    [Fact]
    public void A_boost_can_be_left_out_of_the_loadout_and_added_again()
    {
        _screen.GiveItems("boost_swap_item", 2);
        _screen.Get<UIService>().GoToMenu(GameMenu.Inventory);
        _screen.Await(() => Menu.IsShowing);
        // The same button is tapped in both passes. The boost starts in the loadout, so the first
        // tap removes it and the second adds it again.
        foreach (var isEquipped in new[] { false, true })
        {
            _screen.Host.Tap(Menu.Node.GetBelow<SideButton>()!.Node);
            _screen.Host.Run(.2f);
            Assert.Equal(isEquipped, Player.Loadout.EquippedBoosts.Exists(static boost => boost.ID == "boost_swap"));
        }
    }

    [Fact]
    public void The_demonstration_rests_until_the_player_moves_the_pointer()
    {
        _screen.GiveItems("boost_swap_item", 2);
        _screen.Get<UIService>().GoToMenu(GameMenu.Inventory);
        _screen.Await(() => Menu.IsShowing);
        Assert.True(IsAnythingDrawn());
        // Lets 40 seconds go by without input, after which the demonstration must have come to
        // rest.
        _screen.Host.Run(40);
        Assert.False(IsAnythingDrawn());
        _screen.Host.Stage.Input.Move(new(1, 1));
        Assert.True(IsAnythingDrawn());

        bool IsAnythingDrawn()
        {
            // Counts how many of 300 frames Draw reports as drawn. A running animation exceeds the
            // limit of 2 easily, while an odd redraw stays within it.
            var drawnFrames = 0;
            for (var i = 0; i < 300; i++)
            {
                _screen.Host.Step();
                if (_screen.Host.Stage.Draw()) drawnFrames++;
            }
            // The page may draw a frame when it's hovered.
            return drawnFrames > 2;
        }
    }

    [Fact]
    public void Getting_a_first_item_marks_the_inventory_as_new()
    {
        _screen.Get<UIService>().GoToMenu(GameMenu.Saga);
        _screen.Host.Run(1);
        // Hidden places are searched too, so the test doesn't rely on the place being on display
        // before the player owns an item.
        var place = _screen.Host.Stage.Scenes.FindFirst<NavigationBar>()!.Node.AllBelow<NavigationPlace>(onlyActive: false)
            .First(static place => place.Name.Equals(Phrases.PlaceBoosts));
        Assert.False(place.News.IsUndiscovered);
        _screen.GiveItems("perk_take_ball_item", 1);
        // No frame runs after the item is given, so the news must change at once.
        Assert.True(place.News.IsUndiscovered);
        _screen.Get<UIService>().GoToMenu(GameMenu.Inventory);
        _screen.Await(() => Menu.IsShowing);
        Assert.Equal(["Take one 1 chosen"], Tiles);
    }

    [Fact]
    public void The_perks_appear_without_a_flash_of_the_lock()
    {
        _screen.GiveItems("perk_take_ball_item", 1);
        _screen.GiveItems("boost_swap_item", 1);
        _screen.Get<UIService>().GoToMenu(GameMenu.Inventory);
        _screen.Await(() => Menu.IsShowing);
        // Taps through the host and not through the Tap helper, whose extra .2 seconds would hide
        // a lock that flashes up briefly. The tiles have to be right straight after the tap.
        _screen.Host.Tap(Menu.Node.SelfAndBelow().First(static node => node.Name == "PERKS"));
        Assert.Equal(["Take one 1 chosen"], Tiles);
    }

    private void Tap(string name)
    {
        // Tabs and tiles are both found by node name, so this works for "PERKS" as well as for
        // "Burn". The first match in the menu is tapped.
        _screen.Host.Tap(Menu.Node.SelfAndBelow().First(node => node.Name == name));
        _screen.Host.Run(.2f);
    }
}
