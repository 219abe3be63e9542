/*
 * Holds the ten introductory levels, which Itinerary.Handmade puts first, so that level 1 lands at
 * index 0. They follow the Usual chapter, which keeps each target as written. Up to
 * Level.LastFirstStep, opponents don't get their style from Faces: a row names one or falls back
 * to LegacyBot.
 */
using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>Introduces the rules one at a time. Players shouldn't lose before the map opens.</summary>
static class FirstSteps
{
    /// <summary>
    /// Starts = 1 gives the player the first move in levels 1 to 6. Levels 7 to 9 set Wins because
    /// every number below 10 otherwise yields 95. Level 10 counts as a boss, yet Itinerary.Tune
    /// returns it before any earlier boards are borrowed.
    /// </summary>
    public static readonly Level[] Levels =
    [
        new(1, "Nothing but sowing: six stones win, and most are yours") { Target = 6, Board = "444444", Theirs = "222111", Starts = 1, Style = BotProfileNames.PacifistBot },
        new(2, "Three pits end in the store, so players get an extra move without trying") { Target = 9, Board = "343321", Theirs = "222000", Starts = 1, Style = BotProfileNames.PacifistBot },
        new(3, "Two empty pits wait for a last stone, with five across from each") { Target = 18, Board = "103240", Theirs = "533353", Starts = 1, Style = BotProfileNames.PacifistBot },
        new(4, "Both rules on a full board, and nobody in a hurry") { Target = 15, Board = "444444", Theirs = "433334", Starts = 1, Style = BotProfileNames.PacifistBot },
        new(5, "The first stars: three captures lie open at once") { Target = 15, Board = "210330", Theirs = "333333", Starts = 1, Style = "easyBot" },
        new(6, "Every pit ends in the store: starting beside it gives six moves") { Target = 18, Board = "654321", Theirs = "333333", Starts = 1, Style = "easyBot" },
        new(7, "The map opens, with an easy board to welcome players back") { Target = 14, Board = "333333", Wins = 88 },
        new(8, "The first opponent who fights back, and the first chance to continue a lost round") { Target = 20, Wins = 86 },
        new(9, "Most stones lie far from the store and must be moved up first") { Target = 18, Board = "666211", Wins = 84 },
        new(10, "Three rounds on the board that players know by now") { Target = 15, Boss = "Enna" },
    ];
}
