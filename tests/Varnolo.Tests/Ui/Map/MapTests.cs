/*
 * Shows the map on a headless stage, scrolls, taps and resizes it, and checks which levels exist,
 * how they look and what opens. Show builds the map around a fake save provider and centres it on
 * the next goal. A test sets the progress before Show, or calls Refresh after changing it, so that
 * the map picks it up. What the map opens or explains ends up in the three lists, which the tests
 * compare with what they expect.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.SaveGame;
using Varnolo.Tests.Ui.Results;
using Varnolo.Ui.Map;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Map;

/// <summary>Tests the map of all levels: which part of it exists, what is visible and what a tap does.</summary>
public sealed class MapTests : IDisposable
{
    private sealed class Progress : INodeSaveDataProvider
    {
        public int MaxPlayerProgress { get; set; } = 16;
        public int NextBossChest { get; set; } = 20;
        public Dictionary<int, int> Stars { get; } = [];
        public int GetRank(int level) => Stars.GetValueOrDefault(level, level < MaxPlayerProgress ? 2 : 0);

        /// <summary>
        /// With the next chest at 20, chest 10 is completed and chest 30 is locked. Chest 20 itself
        /// becomes available when level 21 is the next level, that is, after level 20 has been won.
        /// </summary>
        public ChestNodeState GetChestState(int level) => level == NextBossChest && level < MaxPlayerProgress ? ChestNodeState.Available
            : level < NextBossChest ? ChestNodeState.Completed : ChestNodeState.Locked;
    }

    private readonly Progress _progress = new();
    private readonly List<int> _opened = [], _chests = [];
    private readonly List<string> _explanations = [];
    private HeadlessHost? _host;
    private MapDisplay _map = null!;

    private ScrollView View => _map.Node.GetBelow<ScrollView>()!;

    public void Dispose() => _host?.Dispose();

    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1920, 1080)]
    public void Levels_fill_the_whole_view_at_every_scroll_position(int width, int height)
    {
        Show(width, height);
        foreach (var position in new[] { 0, .002f, .004f, .5f, .49f, 1, .75f, 0 })
        {
            View.NormalizedPosition = new(position, 0);
            _host!.Step();
            var viewWidth = _host.Stage.View.Visible.Width / MapPositions.Scale;
            var viewLeft = -View.Content.AnchoredPosition.X;
            // The pool works in road pieces of ten levels. Levels 11 to 40, for example, reach
            // from one road width to four. Half a unit is allowed for rounding.
            Assert.True((_map.Pool.CurrentMin - 1) / 10 * Road.Width <= viewLeft + .5f, $"There is a gap on the left at scroll position {position}");
            Assert.True(_map.Pool.CurrentMax / 10 * Road.Width >= viewLeft + viewWidth - .5f, $"There is a gap on the right at scroll position {position}");
            // One piece more than the width needs, because a view can begin in the middle of a
            // piece: a view of 2.5 road widths takes 3 + 1 = 4 pieces.
            Assert.Equal((int)MathF.Ceiling(viewWidth / Road.Width) + 1, (_map.Pool.CurrentMax - _map.Pool.CurrentMin + 1) / 10);
        }
        Assert.Equal(1, _map.Pool.CurrentMin);
        Assert.Equal("Not found", _map.Pool.GetNodeOnLevel(999).Error);
    }

    [Fact]
    public void Only_completed_levels_and_the_next_one_can_be_opened()
    {
        Show();
        foreach (var level in new[] { 15, 16, 17, 18 }) Node(level).OnNodeTap();
        Assert.Equal([15, 16], _opened);
        Assert.Equal(["Win level 16 first", "Win level 17 first"], _explanations);
        Assert.Equal(NodeLook.Completed, Look(15));
        Assert.Equal(NodeLook.Unlocked, Look(16));
        Assert.Equal(NodeLook.Locked, Look(17));
    }

    [Fact]
    public void The_map_scrolls_with_the_mouse_wheel_and_when_a_drag_starts_on_a_level()
    {
        Show();
        var levelPosition = _map.WorldOf(MapPositions.IslandOf(16)) * Canvas.PixelsPerUnit;
        var before = View.Content.Position.X;
        // The drag starts on level 16, which a tap would open. The map has to move further than
        // the 300 of the drag, and nothing may open.
        _host!.Drag(levelPosition, levelPosition - new Vector2(300, 0));
        _host.Run(1);
        var after = View.Content.Position.X;
        Assert.True(after < before - 300, "The map did not glide on after the drag");
        Assert.Empty(_opened);

        _host.Stage.Input.Wheel(default, new(0, 1));
        _host.Run(1);
        Assert.Equal(after + 180, View.Content.Position.X, 1f);
        Assert.False(View.IsApproaching);

        // Centring the map must end a wheel scroll that is still under way. Otherwise, the map
        // would drift off again during the run below.
        _host.Stage.Input.Wheel(default, new(0, 1));
        _host.Step();
        _map.CenterOn(MapPositions.Length / 2);
        var centered = View.Content.Position.X;
        _host.Run(1);
        Assert.Equal(centered, View.Content.Position.X);
    }

    [Fact]
    public void An_unopened_chest_keeps_the_next_level_locked()
    {
        // Level 10 is won but its chest is unopened, so the chest is the next goal, although level
        // 11 would be next otherwise.
        _progress.MaxPlayerProgress = 11;
        _progress.NextBossChest = 10;
        Show();
        Node(11).OnNodeTap();
        Assert.Empty(_opened);
        Assert.Equal(["Open the chest first"], _explanations);
        Tap(NextGoal.Of(_progress).Place);
        Assert.Equal([10], _chests);

        _progress.NextBossChest = 20;
        _map.Refresh();
        Node(11).OnNodeTap();
        Assert.Equal([11], _opened);
    }

    [Fact]
    public void The_first_levels_stay_unlocked_after_scrolling_away_and_back()
    {
        _progress.MaxPlayerProgress = 6;
        _progress.NextBossChest = 10;
        Show();
        // Scrolls so far that the first levels leave the pool. Level 6 has to get the right look
        // again on the way back.
        View.NormalizedPosition = new(.5f, 0);
        _host!.Step();
        View.NormalizedPosition = default;
        _host.Step();
        Assert.Equal(NodeLook.Unlocked, Look(6));
    }

    [Fact]
    public void The_next_level_can_be_tapped_during_the_win_animation_on_the_map()
    {
        Show();
        _progress.Stars[16] = 3;
        _progress.MaxPlayerProgress = 17;
        _map.Refresh();
        var chest = new StarTests.Receiver();
        _host!.Stage.Scenes.Show("Chest", [new("Chest") { chest }]);
        // Testers slow the game down while they select elements for a check. Afterwards, only new taps may end the animation.
        _host.Stage.Clock.Scale = 0;
        _host.Step(20);
        _host.Stage.Clock.Scale = 1;
        // Null until the animation has ended, then true if a tap ended it and false if it ran out
        // by itself.
        bool? isTouched = null;
        _map.WonAnimation.StarReceivers = () => [chest];
        _map.WonAnimation.Finished = touched => isTouched = touched;
        _map.WonAnimation.Play(new LevelOutcome("m", 16, true, 0, 3, 0, 3, true));
        // Few enough frames that the animation is still running. The tap must then open level 17
        // and deliver all three stars at once.
        _host.Step(3);
        Tap(MapPositions.IslandOf(17));
        _host.Step();
        Assert.Equal([17], _opened);
        Assert.Equal(3, chest.Stars.Count);
        Assert.True(isTouched);

        _map.WonAnimation.Play(new LevelOutcome("n", 16, true, 0, 3, 0, 3, true));
        _host.Run(2.5f);
        Assert.Equal(6, chest.Stars.Count);
        Assert.False(isTouched);

        // Stars that don't count towards the chest don't fly to it.
        _map.WonAnimation.Play(new LevelOutcome("o", 3, true, 0, 3, 1, 0, false));
        _host.Run(2.5f);
        Assert.Equal(6, chest.Stars.Count);
    }

    [Theory]
    [InlineData(16)]
    [InlineData(3)]
    [InlineData(998)]
    public void Resizing_the_window_keeps_the_next_level_in_view(int nextLevel)
    {
        _progress.MaxPlayerProgress = nextLevel;
        // Picks the chest that follows the level: 16 gives 20, 3 gives 10 and 998 gives 1000. It
        // is still locked, so the level is the goal.
        _progress.NextBossChest = nextLevel / 10 * 10 + 10;
        Show(3000, 1000);
        var next = NextGoal.Of(_progress).Place.X;
        foreach (var (width, height) in new[] { (2111, 997), (500, 900), (3000, 1000) })
        {
            _host!.Stage.View.Resize(width, height);
            _host.Step(3);
            // Compares with the result of CenterOn instead of the middle of the view, because
            // levels near the ends of the map, such as 3 and 998, may not be able to reach the
            // middle.
            var position = View.Content.Position.X;
            _map.CenterOn(next);
            Assert.Equal(View.Content.Position.X, position, 1f);
        }
        // Now the map is 700 off the next level. Shrinking the window must still leave that level
        // in view, at least 100 from either side.
        _map.CenterOn(next + 700);
        _host!.Stage.View.Resize(500, 900);
        _host.Step(3);
        Assert.InRange(
            _map.WorldOf(NextGoal.Of(_progress).Place).X * Canvas.PixelsPerUnit, _host.Stage.View.Visible.XMin + 100, _host.Stage.View.Visible.XMax - 100);
    }

    /// <summary>
    /// In the second case, chest 20 is still locked because level 20 isn't won. In the third, it is
    /// available and is the goal itself.
    /// </summary>
    [Theory]
    [InlineData(16, 20)]
    [InlineData(20, 20)]
    [InlineData(21, 20)]
    public void Scrolling_to_the_next_goal_does_not_move_a_map_that_is_centred_on_it(int nextLevel, int nextBossChest)
    {
        _progress.MaxPlayerProgress = nextLevel;
        _progress.NextBossChest = nextBossChest;
        Show();
        var centered = View.Content.Position.X;
        _map.SmoothScrollToCurrentMapNode();
        _host!.Run(2);
        Assert.Equal(centered, View.Content.Position.X, 1f);
    }

    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1920, 1080)]
    [InlineData(1300, 1080)]
    public void Buttons_above_and_below_the_road_do_not_overlap_the_next_level(int width, int height)
    {
        Show(width, height);
        var button = new Stagenode("Event", Rect.Around(default, AccessPointsView.Size)) { new WindowCorner(isRight: true) };
        var bar = PlaceBar.ShowAll(Phrases.PlaceMap);
        _host!.Stage.Scenes.Show("Buttons", [button, bar]);
        _host.Step(2);
        var ceiling = button.ToWorld(new(0, -button.Size.Y / 2)).Y;
        var tab = bar.SelfAndBelow().First(static node => node.Name == "Tab");
        var floor = tab.ToWorld(new(0, tab.Size.Y / 2)).Y;
        var playButton = _map.Marker.ButtonNode;
        // Thirty levels in a row cover each of the ten places on a road piece. The positions are
        // computed for each goal, without moving the map or the marker.
        for (var level = 7; level < 37; level++)
        {
            var goal = new NextGoal(level, false);
            Assert.True(_map.WorldOf(MapPositions.FaceOf(goal) + new Vector2(0, _map.Face.Size.Y / 2)).Y < ceiling, $"The event button covers the face at level {level}");
            var buttonBottom = goal.Place + playButton.Position - new Vector2(0, playButton.Size.Y / 2 + PillLook.Main.Depth);
            Assert.True(_map.WorldOf(buttonBottom).Y > floor, $"The bottom bar overlaps the play button at level {level}");
        }
    }

    [Fact]
    public void The_players_face_stays_on_the_map_without_covering_level_numbers()
    {
        for (var level = 7; level <= MapPositions.MaxLevel; level++)
        {
            var face = MapPositions.FaceOf(new(level, false)).X;
            Assert.True(Math.Abs(face - MapPositions.IslandOf(level).X) > 140, $"The face covers the number of level {level}");
            foreach (var place in new[] { face, MapPositions.FaceOf(new(level, true)).X })
                Assert.InRange(place, MapPositions.FaceSize / 2, MapPositions.Length - MapPositions.FaceSize / 2);
        }
    }

    [Fact]
    public void No_stars_are_shown_without_a_win()
    {
        Show();
        Assert.Empty(_map.WonAnimation.Node.AllBelow<Picture>());
    }

    private void Show(int width = 1080, int height = 1920)
    {
        _host = new(width, height);
        _map = new(new(() => _progress) { OpenLevel = _opened.Add, OpenChest = _chests.Add, Explain = reason => _explanations.Add(reason.ToEnglish()) });
        _host.Stage.Scenes.Show("Map", [_map.Build()]);
        // The map gets its first frames before it is centred, and a few more afterwards to bring
        // its levels to the new position.
        _host.Step(2);
        _map.CenterOn(NextGoal.Of(_progress).Place.X);
        _host.Step(2);
    }

    private SagaNode Node(int level) => _map.NodeOn(level)!;

    private NodeLook Look(int level) => Node(level).Graphics.Look;

    /// <summary>
    /// Goes from map units over world units to pixels. The place has to be in view, which Show sees
    /// to for the next goal.
    /// </summary>
    private void Tap(Vector2 mapPosition)
    {
        var onCanvas = _map.WorldOf(mapPosition) * Canvas.PixelsPerUnit;
        _host!.Tap(onCanvas.X, onCanvas.Y);
    }
}
