/*
 * Compares candidate simulated players by how often they win a sample of tuned levels, then tests
 * weighted mixes of them. Run prepares the trials one after another, because LevelWorld.Prepare
 * allows one thread at a time, and only then plays them in parallel. The results fill the table w,
 * with a row per player and a column per trial, from which all printed figures come.
 */
using Levels.Journey;
using Levels.Simulation;
using Varnolo.Match.Ai.Search;
namespace Bench.Levels;
static class Scratch
{
    static ModelPlayer P(string n, int d, float mis, float care, float over = 0) =>
        new(n, _ => new(new HeuristicsData(100, 1, 2, 2, 0), d) { Misjudgement = mis, Carelessness = care, Oversight = over });
    public static void Run()
    {
        using var world = new LevelWorld();
        // Keeps levels such as 12, 15 and 18, and only those without boosts.
        LevelTrial[] trials = [.. Itinerary.Tune(Strengths.Read()).Where(l => l.Number > 10 && l.Number % 3 == 0 && l.Boosts == "").Select(l => world.Prepare(l))];
        // The order matters: the code below refers to players by position, so 8 is U1, 12 is B2
        // and 15 is G1. Insert new players at the end.
        ModelPlayer[] all = [P("regular", 2, 2, 0), P("careful reg", 2, 1, 0), P("careful beg", 1, 1, 0), P("careless reg .25", 2, 1, .25f), P("careless reg .15", 2, 1, .15f), P("beg slips .1", 1, 2, .1f), P("beg slips .15", 1, 1, .15f), P("hasty reg", 2, 4, 0),
            P("U1 .2 .06 1", 2, 1, .06f, .2f), P("U2 .18 .04", 2, 1, .04f, .18f), P("U3 .15 .05 ", 2, 1, .05f, .15f), P("B1 .35 .12", 1, 1, .12f, .35f), P("B2 .3 .08", 1, 1, .08f, .3f), P("B3 .25 .08", 1, 1, .08f, .25f), P("B4 .25 .04", 1, 1, .04f, .25f), P("G1 .06 .01", 3, 1, .01f, .06f), P("G2 .04 .01", 3, 1, .01f, .04f)];
        var w = new double[all.Length][];
        // Each parallel iteration writes only its own r[i], so no lock is needed.
        for (var p = 0; p < all.Length; p++) { var r = new double[trials.Length]; Parallel.For(0, r.Length, LevelWorld.Threads, i => r[i] = trials[i].Play(all[p], 400).Wins); w[p] = r; }
        // Ordinary and boss levels are averaged separately. Each group needs at least one trial,
        // because Average throws on an empty sequence.
        var ord = Enumerable.Range(0, trials.Length).Where(i => !trials[i].Level.IsBoss).ToArray();
        var boss = Enumerable.Range(0, trials.Length).Where(i => trials[i].Level.IsBoss).ToArray();
        for (var p = 0; p < all.Length; p++)
            Console.WriteLine($"{all[p].Name,-18} ord {ord.Average(i => w[p][i]),5:F1} boss {boss.Average(i => w[p][i]),5:F1}  sd of difference to U1 {Sd(ord.Select(i => w[p][i] - w[8][i])),5:F1} B2 {Sd(ord.Select(i => w[p][i] - w[12][i])),5:F1} G1 {Sd(ord.Select(i => w[p][i] - w[15][i])),5:F1}");
        (string, int[], double[])[] mixes = [("old", [0, 1, 2], [.5, .25, .25]), ("a", [0, 3, 1, 5], [.25, .35, .15, .25]), ("b", [0, 4, 1, 5], [.3, .4, .1, .2]), ("c", [0, 3, 7], [.4, .3, .3]), ("d", [4, 7], [.5, .5]), ("e", [0, 3, 4, 5, 7], [.2, .2, .2, .2, .2])];
        foreach (var (n, ps, ws) in mixes)
            Console.WriteLine($"{n} ord {ord.Average(i => ps.Select((p, k) => ws[k] * w[p][i]).Sum()):F1} sd {Sd(ord.Select(i => ps.Select((p, k) => ws[k] * w[p][i]).Sum() - w[8][i])):F1} boss {boss.Average(i => ps.Select((p, k) => ws[k] * w[p][i]).Sum()):F1} sd {Sd(boss.Select(i => ps.Select((p, k) => ws[k] * w[p][i]).Sum() - w[8][i])):F1}");
    }
    /// <summary>
    /// Divides by the count, not the count less one. A constant gap gives 0, so this shows whether
    /// two players find the same levels hard, not who wins more: differences 1 and 3 give 1.
    /// </summary>
    static double Sd(IEnumerable<double> v) { var a = v.ToArray(); var m = a.Average(); return Math.Sqrt(a.Average(x => (x - m) * (x - m))); }
}
