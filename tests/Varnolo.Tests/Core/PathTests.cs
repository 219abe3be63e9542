/*
 * Checks CoreU helpers that reach things by path or by rectangle: nodes and components of a stage,
 * a child's share of its parent, and members of plain objects. The stage tests create a
 * HeadlessHost before they show nodes, while the member tests only need a Table. Most tests go
 * both ways, reading a path or range and then feeding it back.
 */
using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Tests.Core;

public class PathTests
{
    private sealed class Tag : Stagelet;

    private sealed class Level
    {
        public int Reward { get; set; }
    }

    /// <summary>
    /// Mixes a list of objects, an array property, a struct field and a link to another Table, so
    /// one type covers the different steps a member path can take.
    /// </summary>
    private sealed class Table
    {
        public List<Level> Levels = [new() { Reward = 1 }, new() { Reward = 2 }];
        public int[] Costs { get; set; } = [1, 2, 3];
        public Vector2 Place = Vector2.One;
        public Table? Next;
    }

    [Fact]
    public void Every_node_and_component_is_found_by_its_path()
    {
        using var host = new HeadlessHost();
        Tag tag;
        Stagenode inner;
        host.Stage.Scenes.Show("Test",
            new Stagenode("Menu"),
            new Stagenode("Menu") { new Stagenode("Panel"), new Stagenode("Item"), (inner = new Stagenode("Item") { (tag = new Tag()) }) });

        // The number after "|<" is the zero-based position among all siblings, not among those
        // with the same name: this node is the second "Item" but the third child, hence 2.
        Assert.Equal("Menu|<1/Item|<2-Tag", CoreU.GetScenePath(tag));
        Assert.Same(tag, CoreU.GetByScenePath(CoreU.GetScenePath(tag)));
        Assert.Same(inner, CoreU.GetByScenePath("Menu|<1/Item|<2"));
        Assert.Null(CoreU.GetByScenePath("Menu|<1/Gone"));
        Assert.Null(CoreU.GetByScenePath("Menu|<1/Item|<9"));
        Assert.Equal([tag], inner.GetComponentsInParents<Tag>(upto: inner.Parent));
    }

    [Fact]
    public void A_node_keeps_its_position_when_anchors_are_applied()
    {
        using var host = new HeadlessHost();
        var child = new Stagenode("Child", new Rect(-100, 50, 200, 100));
        var parent = new Stagenode("Parent", new Rect(-200, -200, 400, 800)) { child };
        host.Stage.Scenes.Show("Test", parent);

        var range = child.GetParentRect(parent);
        // X is (-100 + 200) / 400 = .25. Y is measured from the far edge: the child ends at 150
        // and the parent at 600, so (600 - 150) / 800 = .5625.
        Assert.Equal(new(.25f, .5625f, .5f, .125f), range);
        var before = child.WorldPosition;
        CoreU.ApplyRangeWithinRectTransform(child, range);
        Assert.Equal(before, child.WorldPosition);
        Assert.Equal(new Vector2(200, 100), child.Size);

        var whole = new Stagenode("Whole canvas", Rect.Around(0, 0, 1080, 1920)).GetGlobalRect(new Stagenode("Target", new Rect(0, 0, 800, 600)));
        Assert.Equal(-400, whole.X);
        Assert.Equal(600, MathF.Round(whole.Height, 3));
    }

    [Fact]
    public void Values_can_be_read_and_written_by_member_path()
    {
        var table = new Table { Next = new() };
        Assert.Equal(2, CoreU.Field.GetFieldContentViaPath(table, "Next/Levels-1.Reward"));
        // The inner table has no Next, so the path breaks off halfway and the result is null
        // instead of an exception.
        Assert.Null(CoreU.Field.GetFieldContentViaPath(table, "Next.Next.Costs"));
        Assert.Null(CoreU.Field.GetFieldContentViaPath(table, "Unknown"));

        CoreU.Field.SetFieldContentViaPath(table, "Levels-1.Reward", 7);
        CoreU.Field.SetFieldContentViaPath(table, "Costs-0", 9);
        // Place is a struct, so the changed copy has to be written back into the field, or X would
        // stay 1.
        CoreU.Field.SetFieldContentViaPath(table, "Next.Place.X", 3f);
        CoreU.Field.SetFieldContentViaPath(table, "Next.Levels", """[{"Reward":5}]""");
        Assert.Equal(7, table.Levels[1].Reward);
        Assert.Equal(9, table.Costs[0]);
        Assert.Equal(3, table.Next!.Place.X);
        Assert.Equal(5, table.Next.Levels[0].Reward);
        Assert.Equal("""["a]","[b"]""", CoreU.Field.GetJsonFromArray(new[] { "a]", "[b" }));
    }

    [Fact]
    public void A_member_list_stops_at_circular_references()
    {
        var table = new Table();
        // The table now contains itself; following Next would never end, so no path below it may
        // be listed.
        table.Next = table;
        Assert.Equal(["Levels/Element 0/Reward", "Levels/Element 1/Reward", "Place/X", "Place/Y"],
            CoreU.GetMemberList(table, CoreU.MemberType.Field | CoreU.MemberType.PublicSetProperties | CoreU.MemberType.ArrayElements, parentByType: false));
    }
}
