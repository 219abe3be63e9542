namespace Bench;

/// <summary>
/// Writes down what somebody hears of two matches who sees nothing, and judges whether it tells him whose turn it is, who
/// captures and how it ends. Answers how much of that it doesn't.
/// </summary>
static class MatchListening
{
    private const int Louder = 5;

    public static int Run(string? folder)
    {
        (string Name, HeardMatch Match)[] matches = [("level", HeardMatch.PlayLevel(wantsToWin: true)), ("duel", HeardMatch.PlayDuel(wantsToWin: false))];
        foreach (var (name, match) in matches)
        {
            Console.WriteLine($"A {name}, {(match.IsWon ? "won" : "lost")}: {Ear.OverallLoudness(match.Samples):F1} LUFS in all");
            foreach (var moment in match.Moments)
                Console.WriteLine($"{moment.Time,7:F2}  {moment.Whose,-6}{moment.What,-36}{Ear.Name(moment.Pitch),-8}{moment.Seconds,5:F2} s{moment.Loudness,7:F1}");
            if (folder != null) WaveFile.Write(Path.Combine(folder, $"{name}.wav"), match.Samples);
        }

        HeardMoment[] all = [.. matches.SelectMany(static match => match.Match.Moments)];
        var victory = Loudness("Victory");
        (string Rule, bool Holds)[] rules =
        [
            ("only the own turn rings", all.Any(static moment => Is(moment, "StartTurn")) && all.Where(static moment => Is(moment, "StartTurn")).All(static moment => moment.Whose == "you")),
            ("the opponent's captures are lower and quieter", Pitch("OpponentCapture") < Pitch("Capture") && Loudness("OpponentCapture") < Loudness("Capture") - 2),
            ("the victory stands above captures and the deal", victory > Loudness("Capture") + Louder - 1 && victory > Loudness("StartMatch") + Louder - 1),
            ("the last seconds grow louder and higher", Enumerable.Range(1, 4).All(left => Pitch($"LastSecond{left}") > Pitch($"LastSecond{left + 1}") && Loudness($"LastSecond{left}") > Loudness($"LastSecond{left + 1}"))),
        ];
        foreach (var (rule, holds) in rules) Console.WriteLine($"{(holds ? "yes" : "NO "),-4}{rule}");
        return rules.Count(static rule => !rule.Holds);

        double Loudness(string sound) => Middle(sound, static moment => moment.Loudness);
        double Pitch(string sound) => Middle(sound, static moment => moment.Pitch);

        double Middle(string sound, Func<HeardMoment, double> measure)
        {
            double[] values = [.. all.Where(moment => Is(moment, sound)).Select(measure).Order()];
            return values.Length > 0 ? values[(values.Length - 1) / 2] : double.NaN;
        }
    }

    private static bool Is(HeardMoment moment, string sound) => moment.What.Split(' ').Contains(sound);
}
