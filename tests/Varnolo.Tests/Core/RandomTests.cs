/*
 * Pins the seeded Random to fixed results and checks that CoreU's unseeded helpers leave its
 * sequence alone; the generator is shared static state, so a test calls InitState before it draws.
 */
using Varnolo.Core.Utilities;
using Random = Varnolo.Core.Utilities.Random;

namespace Varnolo.Tests.Core;

public class RandomTests
{
    // Players with different builds get the same draws only if these numbers never change.
    [Fact]
    public void A_seed_gives_the_same_numbers_in_every_build()
    {
        Random.InitState(0);
        Assert.Equal([72, 81, 76, 55, 20], CoreU.Generate(5, _ => Random.Range(0, 100)));
        Random.InitState(0);
        Assert.Equal(17.262432f, Random.Range(10f, 20f), 5);
        Assert.Equal(0xbf9cf968, (uint)Random.SeedFrom("foobar"));
    }

    [Fact]
    public void Unseeded_draws_do_not_affect_the_seeded_sequence()
    {
        Random.InitState(7);
        var undisturbed = CoreU.Generate(4, _ => Random.Range(0, 1000));
        Random.InitState(7);
        Assert.Equal(undisturbed, CoreU.Generate(4, _ =>
        {
            // If one of these four calls drew from the seeded generator, the next Range would
            // return a later number and the lists would differ.
            CoreU.RandomString(8);
            CoreU.CosmeticRandom(0, 1);
            CoreU.RawRoll(.5f);
            CoreU.ChooseOne([1, 2, 3]);
            return Random.Range(0, 1000);
        }));
    }
}
