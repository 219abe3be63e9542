/*
 * Checks how records are prepared for the cloud's realtime tree. The first test covers the
 * shortening of field names within a group, which must be unique and reversible. The second
 * serializes a House, writes it through a TreeNode, reads it back and parses it, then provokes a
 * type error in the node and another in the serializer. Promise results are handed to the test
 * through task completion sources while the host runs.
 */
using Stagix;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Realtime;

namespace Varnolo.Tests.Online;

public class RealtimeTests
{
    private enum Mood { Calm, Wild }

#pragma warning disable CS0649 // Fields are filled by the serializer.
    private sealed class Guest : Serializable
    {
        public string? name;
        public int number;
    }

    /// <summary>
    /// The test leaves timeCreated, not_stored's storage and isPrepared to the serializer. After
    /// the round trip, isPrepared shows that the hook ran before the fields were collected.
    /// </summary>
    private sealed class House : Serializable, BeforeSerializable
    {
        public string? userId;
        public int level;
        public Mood state;
        public long timeCreated;
        public int[] steps = [];
        public List<float> weights = [];
        public Guest? guest;
        public string? not_stored;
        public bool isPrepared;

        public void OnBeforeSerialize() => isPrepared = true;
    }
#pragma warning restore CS0649

    /// <summary>If the expected names are null, any unique names are accepted.</summary>
    [Theory]
    [InlineData("houseRules internalData publicData users", "hR iD pD u")]
    [InlineData("userId userIndex", "uId uIx")]
    [InlineData("name number", "ne nr")]
    [InlineData("stars stats", "strs stts")]
    [InlineData("aeb aib", "aeb aib")]
    [InlineData("timeCreated", "tC")]
    [InlineData("abcd abcda axa adu azu", null)]
    public void Field_names_are_shortened_but_stay_unique(string names, string? expected)
    {
        var optimize = new Optimize(null, optimize: true);
        // Names are shortened as a group, since the result depends on the neighbours. houseRules
        // becomes hR, but userId and userIndex would both be uI and therefore get another letter:
        // uId and uIx. Where no shorter form is expected, as for aeb and aib, the names stay as
        // they are.
        optimize.OptimizeGroup("Group", names.Split(' '));
        var group = optimize.GetGroup("Group");
        var shortNames = names.Split(' ').Select(name => group.Optimize(name)!).ToList();
        Assert.Equal(shortNames.Count, shortNames.Distinct().Count());
        if (expected != null) Assert.Equal(expected, string.Join(' ', shortNames));
        Assert.Equal(names.Split(' '), shortNames.Select(group.DeOptimize));
        // A short name that was not handed out throws instead of being returned unchanged.
        Assert.Throws<KeyNotFoundException>(() => group.DeOptimize("xyz"));
    }

    [Fact]
    public void A_record_can_be_stored_in_the_cloud_tree_and_read_back()
    {
        using var host = new HeadlessHost();
        using var cloud = new EmbeddedCloud(null, null);
        host.Run(() => cloud.Account.SignInAnonymously(TestContext.Current.CancellationToken));
        var serializer = new FirebaseSerializer(new DefaultFieldInfoProvider(), optimize: true);
        var house = new House
        {
            userId = "anna", level = 3, state = Mood.Wild, steps = [1, 2], weights = [1, 2.5f], guest = new() { name = "Bert", number = 7 }, not_stored = "x",
        };

        var node = new TreeNode(cloud.Tree, CloudPath.Of("houses", "a"));
        var stored = new Dictionary<string, object?>();
        var read = new TaskCompletionSource<Dictionary<string, object?>>();
        // Run this on the stage's thread, where no result can arrive before the handler is attached.
        host.Stage.MainThread.Post(() => node.Set(serializer.Serialize(house, [])).Then(() => node.Get<Dictionary<string, object?>>().Then(read.SetResult)));
        host.Run(async () => stored = await read.Task);
        // Enums are stored by name, under the shortened name of their field.
        Assert.Equal("Wild", stored[serializer.Optimize.Field<House>("state")]);

        var restored = serializer.Parse<House>(stored, []);
        Assert.Equal("anna", restored.userId);
        Assert.Equal(3, restored.level);
        Assert.Equal(Mood.Wild, restored.state);
        Assert.Equal("Bert", restored.guest!.name);
        Assert.Equal(7, restored.guest.number);
        Assert.Null(restored.not_stored);
        Assert.True(restored.isPrepared);
        Assert.Equal([1, 2], restored.steps);
        Assert.Equal([1, 2.5f], restored.weights);
        // The house was created without a time, yet a current one in milliseconds comes back.
        Assert.InRange(restored.timeCreated, DateTimeOffset.UtcNow.AddMinutes(-1).ToUnixTimeMilliseconds(), DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());

        var failure = new TaskCompletionSource<string>();
        var message = "";
        // The level is stored as the number 3 under the short name l. Asking for a string must
        // fail the promise with "Invalid Response" rather than convert the value.
        host.Stage.MainThread.Post(() => node.Child(serializer.Optimize.Field<House>("level"))
            .Get<string>()
            .Then(static _ => { })
            .Catch("Invalid Response", failure.SetResult));
        host.Run(async () => message = await failure.Task);
        Assert.Contains("Response 3 for l was supposed to be of type System.String", message);
        // "nr" is the short name of Guest's number, and its text can't be converted to an integer.
        Assert.Contains(
            "Unable to convert many to type System.Int32",
            Assert.Throws<InvalidOperationException>(() => serializer.Parse<Guest>(new Dictionary<string, object?> { ["nr"] = "many" }, [])).Message);
    }
}
