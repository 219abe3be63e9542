/*
 * Tests the list helpers: searching by score, random picks and shuffles, changes in place, and
 * combinations that return a new list. Random tests set the seed of the shared generator first, so
 * their results depend on the order and number of draws.
 */
using Varnolo.Core.Utilities;
using Varnolo.Core.Utilities.Listwise;
using Random = Varnolo.Core.Utilities.Random;

namespace Varnolo.Tests.Core;

public class ListTests
{
    [Theory]
    [InlineData(15, 1, 0)]
    [InlineData(20, 1, 1)]
    [InlineData(35, 2, 2)]
    [InlineData(5, 0, 2)]
    public void The_nearest_ranks_above_and_below_a_score_are_found(float score, int above, int below)
    {
        float[] ranks = [10, 20, 30];
        // A rank equal to the score counts as both above and below, so 20 gives index 1 twice. If
        // no rank qualifies, the result is the last index, 2: for 35 nothing is above, and for 5
        // nothing is below.
        Assert.Equal(above, ranks.CeilOf(rank => rank, score).Index);
        Assert.Equal(below, ranks.BaseOf(rank => rank, score).Index);
    }

    [Fact]
    public void The_first_of_several_equal_maximums_is_returned()
    {
        int[] scores = [3, 5, 5];
        // The last number is the index: 5 occurs at 1 and 2, and the first one wins.
        Assert.Equal(new(5, 5, 1), scores.MaxOf(score => score));
        Assert.Equal(new(3, 3, 0), scores.MinOf(score => score));
        Assert.Equal(default, Array.Empty<int>().MaxOf(score => score));
    }

    [Fact]
    public void Seeded_picks_and_shuffles_use_a_fixed_number_of_random_draws()
    {
        Random.InitState(3);
        Assert.Equal(0, Array.Empty<int>().GetRandom(useCoreRandom: true));
        // Without repeats, equal values count once, so asking for five returns just two.
        Assert.Equal(["a", "b"], new[] { "a", "a", "b" }.GetRandom(amount: 5, repeat: false).Order());
        Assert.Equal("b", new[] { "a", "b" }.GetRandom("a", useCoreRandom: true));
        List<string> pair = ["a", "b"], three = ["a", "b", "c"];
        pair.Shuffle(useCoreRandom: true);
        three.Shuffle(useCoreRandom: true);
        // This exact order follows from the seed and the draws before it. Any change to either can
        // break it.
        Assert.Equal(["b", "a"], pair);
        Assert.Equal(["a", "b", "c"], three.Order());
        var next = Random.Range(0, 1000000);

        Random.InitState(3);
        // Starting again from the same seed, eight draws must lead to the same next number. A
        // helper that draws more or less often would shift all later results of a seeded game.
        for (var draw = 0; draw < 2 + 1 + 2 + 3; draw++) Random.Range(0, 2);
        Assert.Equal(next, Random.Range(0, 1000000));
    }

    [Fact]
    public void Random_draws_follow_their_weights()
    {
        Random.InitState(1);
        Probability<string>[] chest = [new("gold", 1), new("never", 0), new("gems", 3)];
        var drawn = RandomProbability.GetRandomProbable(chest, 4000);
        Assert.DoesNotContain("never", drawn);
        // Gems have 3 of 4 weight shares, so about 3000 of 4000 draws are expected.
        Assert.InRange(drawn.Count(value => value == "gems"), 2850, 3150);
        // An exclusive draw returns each value at most once, so five draws give three values, even
        // the one with weight 0.
        Assert.Equal(["gems", "gold", "never"], RandomProbability.GetRandomProbable(chest, 5, exclusive: true).Order());
        Assert.InRange(RandomProbability.RandomFromDensityBlocks(new(new(0, 1), new(1, 0), new(3, 1))), 0, 1);
    }

    [Fact]
    public void List_extensions_modify_lists_in_place()
    {
        List<string> list = ["a", "b"];
        Assert.False(list.AddUnique("b"));
        Assert.False(list.AddUnique("B", text => text.ToLowerInvariant()));
        // "A" has the same key as "a", so the merged "aA" is added, while "a" stays in the list.
        list.AddUnique("A", text => text.ToLowerInvariant(), (old, added) => old + added);
        list.SetContains("b", false);
        Assert.Equal(["a", "aA"], list);
        list.SetLength(4, index => $"{index}");
        Assert.Equal(["a", "aA", "2", "3"], list);
        Assert.Equal("a", list.GetElementAfter("3", cycle: true));
        Assert.Equal("3", list.GetElementBefore("a", cycle: true));
        list.SetLength(1, "");
        Assert.Equal(["a"], list);

        List<int> indexes = [0, 2, 3, 2];
        // Adjusts indexes after the element at 2 is removed: those pointing to it become -1, and
        // the higher 3 moves down to 2.
        indexes.ReduceIndexes(2);
        Assert.Equal([0, -1, 2, -1], indexes);
    }

    [Fact]
    public void Combining_or_filtering_lists_does_not_modify_them()
    {
        List<string> list = ["a", "b", "a"];
        // Unlike the LINQ methods of the same names, Union and Intersect keep duplicates.
        Assert.Equal(["a", "b", "a", "b"], ListwiseExtensions.Union(list, ["b"]));
        Assert.Equal(["a", "a"], ListwiseExtensions.Intersect(list, ["a"]));
        Assert.Equal(["b"], list.Exclude(["a"]));
        // The order comes from the source and not from the arguments, and repeated values are
        // dropped.
        Assert.Equal(["b", "a"], new[] { "b", "a", "b" }.WithOnly("a", "b"));
        Assert.Equal(["b"], new[] { null, "b", null }.Without(null));
        // Columns become rows, and the shorter second row is filled up with 0.
        Assert.Equal([[1, 4], [2, 0], [3, 0]], new int[][] { [1, 2, 3], [4] }.Transpose(0));
        Assert.Equal(new List<object> { "a" }, new[] { "a" }.Cast(typeof(object)));
        Assert.Equal([1, 2, 3], new List<int[]> { new[] { 1 }, new[] { 2 }, new[] { 3 } }.Combine((all, next) => all.Concat(next)));
    }
}
