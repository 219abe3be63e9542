using Levels.Journey;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

/// <summary>A level and its results for all model players.</summary>
/// <param name="Players">One report for each of <see cref="ModelPlayer.People"/>. The next two parameters have the same order.</param>
/// <param name="AfterLosses">How often each player wins with the game's help after each number of <see cref="Losses"/> in a row.</param>
/// <param name="ThreeStars">The percentage of each player's wins that earn three stars.</param>
/// <param name="Stars">The percentages of a usual player's wins that earn three, four and five stars.</param>
/// <param name="Guided">How often a player wins by only following the game's marks: the hints in the first levels, the rings later.</param>
sealed record LevelRow(Level Level, LevelReport[] Players, double[][] AfterLosses, double[] ThreeStars, double[] Stars, double Guided)
{
    public static readonly int[] Losses = [1, 2, 3, 5, 7, 12];

    public static string Head =>
        $"level {string.Concat(ModelPlayer.People.Select(static player => $"{player.Name,9}"))}"
        + "  aim  guided  seconds  first move  close  far  boosts  3, 4, 5 stars";

    public LevelReport Beginner => Players[0];
    public LevelReport Usual => Players[1];
    public LevelReport Good => Players[2];

    /// <param name="afterLosses">The same level after each number of <see cref="Losses"/>.</param>
    public static LevelRow Measure(LevelTrial trial, LevelTrial[] afterLosses, int matches, LevelBasedScoringConfig scoring)
    {
        var players = Array.ConvertAll(ModelPlayer.People, player => trial.Play(player, matches));
        return new(
            trial.Level,
            players,
            Array.ConvertAll(ModelPlayer.People, player => Array.ConvertAll(afterLosses, after => after.Play(player, matches).Wins)),
            Array.ConvertAll(players, report => report.GetStarShare(scoring, 3)),
            [.. new[] { 3, 4, 5 }.Select(stars => players[1].GetStarShare(scoring, stars))],
            trial.Play(trial.Level.Number <= Level.LastFirstStep ? ModelPlayer.FollowsHints : ModelPlayer.TapsRings, matches / 2).Wins);
    }

    public override string ToString()
    {
        var wins = string.Concat(Players.Select(static report => $"{report.Wins,9:F0}"));
        var boosts = Level.Boosts == "" ? "" : $"{Usual.MatchesWithBoosts:F0}";
        var stars = string.Concat(Stars.Select(static share => $"{share,5:F0}"));
        return $"{Level.Number,5} {wins}{Level.Wins,5}{Guided,8:F0}{Usual.Seconds,9:F0}{Usual.FirstMoveAdvantage,12:F0}"
            + $"{Usual.CloseEnds,7:F0}{Usual.FarEnds,5:F0}{boosts,8}{stars}  {Level.Note}";
    }
}
