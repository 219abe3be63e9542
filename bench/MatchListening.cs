namespace Bench;

/// <summary>
/// Prints what a player hears during two matches, and checks whether the sounds alone reveal whose
/// turn it is, who captures and how the match ends. Returns the number of checks that fail.
/// </summary>
static class MatchListening
{
    private const int MaxTries = 4, MinDifference = 2, MinLargeDifference = 3;

    /// <param name="folder">Where to save the recordings, or null not to save them.</param>
    public static int Run(string? folder)
    {
        if (folder != null) Directory.CreateDirectory(folder);
        (string Name, HeardMatch Match)[] matches =
        [
            ("level", Play(static () => HeardMatch.PlayLevel(wantsToWin: true), isWon: true, "Capture")),
            ("duel", Play(static () => HeardMatch.PlayDuel(wantsToWin: false), isWon: false, "OpponentCapture")),
        ];
        foreach (var (name, match) in matches)
        {
            Console.WriteLine($"A {name}, {(match.IsWon ? "won" : "lost")}: {SoundAnalysis.OverallLoudness(match.Samples):F1} LUFS overall");
            foreach (var moment in match.Moments)
                Console.WriteLine(
                    $"{moment.Time,7:F2}  {moment.Player,-6}{moment.Sounds,-36}{SoundAnalysis.Name(moment.Pitch),-8}{moment.Seconds,5:F2} s{moment.Loudness,7:F1}");
            if (folder != null) WaveFile.Write(Path.Combine(folder, $"{name}.wav"), match.Samples);
        }
        return CheckRules([.. matches.SelectMany(static match => match.Match.Moments)]);
    }

    /// <summary>Repeats the match a few times, until it ends as requested and contains the sound.</summary>
    private static HeardMatch Play(Func<HeardMatch> play, bool isWon, string sound)
    {
        var match = play();
        for (var tries = 1; tries < MaxTries && (match.IsWon != isWon || !match.Moments.Any(moment => Has(moment, sound))); tries++) match = play();
        return match;
    }

    private static bool Has(HeardMoment moment, string sound) => moment.Sounds.Split(' ').Contains(sound);

    private static int CheckRules(HeardMoment[] moments)
    {
        var victory = Loudness("Victory");
        var lastSeconds = Enumerable.Range(1, 4).Select(static left => (Later: $"LastSecond{left}", Earlier: $"LastSecond{left + 1}"));
        (string Rule, bool? Holds)[] rules =
        [
            ("only the player's own turn rings", Find("StartTurn") is { Length: > 0 } rings && Array.TrueForAll(rings, static ring => ring.Player == "you")),
            ("the opponent's captures are lower", IsGreater(Pitch("Capture"), Pitch("OpponentCapture"))),
            ("and quieter", IsGreater(Loudness("Capture"), Loudness("OpponentCapture") + MinDifference)),
            // Loudness is a median, because a capture that also wins a star is louder than usual.
            ("the victory is louder than captures", IsGreater(victory, Loudness("Capture") + MinLargeDifference)),
            ("and louder than the start of the match", IsGreater(victory, Loudness("StartMatch") + MinLargeDifference)),
            ("the last seconds rise in pitch", lastSeconds.All(pair => Pitch(pair.Later) > Pitch(pair.Earlier))),
            ("and grow louder", lastSeconds.All(pair => Loudness(pair.Later) > Loudness(pair.Earlier))),
        ];
        foreach (var (rule, holds) in rules) Console.WriteLine($"{(holds switch { true => "yes", false => "NO", _ => "?" }),-4}{rule}");
        if (Array.Exists(rules, static rule => rule.Holds == null)) Console.WriteLine("Some of these sounds did not occur this time: run it again.");
        return rules.Count(static rule => rule.Holds != true);

        HeardMoment[] Find(string sound) => Array.FindAll(moments, moment => Has(moment, sound));
        double Loudness(string sound) => Median(Find(sound).Select(static moment => moment.Loudness));
        double Pitch(string sound) => Median(Find(sound).Select(static moment => moment.Pitch));
    }

    private static bool? IsGreater(double value, double other) => double.IsNaN(value) || double.IsNaN(other) ? null : value > other;

    /// <summary>The median, or NaN if there are no values.</summary>
    private static double Median(IEnumerable<double> values)
    {
        double[] sorted = [.. values.Order()];
        return sorted.Length > 0 ? sorted[(sorted.Length - 1) / 2] : double.NaN;
    }
}
