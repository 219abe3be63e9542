/*
 * Tests two kinds of single-instance components. A Stageton such as Chest is found or created
 * through Instance and outlives its scene, while a Manager such as Shop is set up by an
 * Initializer and disappears with its scene. Instances belong to the stage of the current host, so
 * a new host starts afresh.
 */
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tests.Core;

public class SingletonTests
{
    private sealed class Chest : Stageton<Chest>
    {
        public string Content { get; init; } = "nothing";
    }

    private sealed class Bank : Manager<Bank>
    {
        protected override void Awake() { }
        /// <summary>
        /// Fails so that the test can show that one broken manager is logged and doesn't keep Shop
        /// from being initialised.
        /// </summary>
        public override void Initialize() => throw new InvalidOperationException("on purpose");
    }

    private sealed class Shop : Manager<Shop>
    {
        public List<string> Steps { get; } = [];
        protected override void Awake() { }
        public override void Initialize() => Steps.Add("initialised");
        public override void AfterInitialized() => Steps.Add("after");
    }

    private sealed class Finder : Stagelet
    {
        public Chest? Found { get; private set; }
        /// <summary>
        /// Looks for the chest during Awake, when a chest placed further down or later in the scene
        /// hasn't woken up yet.
        /// </summary>
        protected override void Awake() => Found = Chest.Instance;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_the_first_instance_of_a_singleton_component_is_kept(bool isBelowFinder)
    {
        using var host = new HeadlessHost();
        // The scene's chest is found even before it wakes up.
        var finder = new Finder();
        var chest = new Stagenode("Chest") { new Chest { Content = "gold" } };
        var room = new Stagenode("Room") { finder };
        if (isBelowFinder) room.Add(chest);
        var scene = host.Stage.Scenes.Show("First", isBelowFinder ? [room] : [room, chest]);
        Assert.Equal("gold", finder.Found?.Content);
        Assert.True(finder.Found!.IsRunning);

        host.Stage.Scenes.Unload(scene);
        host.Step();
        // The scene that held the chest is gone, but the chest itself is kept.
        Assert.Same(finder.Found, Chest.Instance);

        var copy = new Stagenode("Copy") { new Chest() };
        host.Stage.Scenes.Show("Second", copy);
        // The newcomer is removed with its whole node, so its default "nothing" never replaces
        // "gold".
        Assert.True(copy.IsDestroyed);
        Assert.Equal("gold", Chest.Instance.Content);
    }

    [Fact]
    public void A_missing_singleton_component_is_created_once_per_stage()
    {
        Chest first;
        using (new HeadlessHost())
        {
            // No scene holds a chest here, so the first access creates one on a node of its own
            // and the next returns the same.
            first = Chest.Instance;
            Assert.Same(first, Chest.Instance);
        }
        using var host = new HeadlessHost();
        Assert.NotSame(first, Chest.Instance);
        Assert.True(Chest.Instance.IsRunning);
        Assert.Equal("Chest (singleton)", Chest.Instance.Node.Name);
    }

    [Fact]
    public void Managers_are_initialised_and_removed_with_their_scene()
    {
        using var log = new ErrorLog();
        using var host = new HeadlessHost();
        // Bank shares the Initializer's node and Shop sits on a child, so nodes below it must be
        // covered too.
        var scene = host.Stage.Scenes.Show("Town", new Stagenode("Managers") { new Initializer(), new Bank(), new Stagenode("Shop") { new Shop() } });
        Assert.Equal(["initialised", "after"], Shop.Instance!.Steps);
        Assert.Single(log.Errors);

        host.Stage.Scenes.Unload(scene);
        host.Step();
        Assert.Null(Shop.Instance);
    }
}
