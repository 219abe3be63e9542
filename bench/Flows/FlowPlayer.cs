using Varnolo.Ui.Navigation;

namespace Bench.Flows;

/// <summary>Somebody who plays in his own way.</summary>
/// <param name="Purse">The cheats that give him what he has at the start, if he is no newcomer.</param>
sealed record FlowPlayer(string Name, string Purse)
{
    private static readonly string[] WayOn = ["Cover", "Main", "MainButton", "Stone"], ToDuels = ["DUEL", "PLAY"];

    public static readonly FlowPlayer[] All =
    [
        new("usual", "gems 300, boosts 2, lives 5"),
        new("green", "gems 300, boosts 2, lives 5") { Choice = WayOn, ChoosesOthers = 30, Buys = false },
        new("hasty", "gems 300, boosts 2, lives 5") { IsHasty = true },
        new("leaving", "lives 5") { Leaves = 20, Buys = false },
        new("crashing", "gems 300, boosts 2, lives 5") { Leaves = 12, Crashes = true },
        new("poor", "gems 0") { Losses = 2, Buys = false },
        new("duelling", "gems 300, boosts 2, lives 5") { Choice = ToDuels, ChoosesOthers = 4 },
        new("older", "gems 300, lives 5") { Board = "older" },
    ];

    /// <summary>Buttons that he takes whenever they are there, by their name or words, the first of them first.</summary>
    public string[] Choice { get; init; } = [];

    /// <summary>One time in so many he takes any other button all the same.</summary>
    public int ChoosesOthers { get; init; } = 1;

    public string Board { get; init; } = "newer";

    /// <summary>Taps twice, or two buttons at once, and looks at nothing.</summary>
    public bool IsHasty { get; init; }

    /// <summary>Spends money in the store.</summary>
    public bool Buys { get; init; } = true;

    /// <summary>Of how many taps one ends the game.</summary>
    public int Leaves { get; init; } = 150;

    /// <summary>It ends without a word then, right after a tap.</summary>
    public bool Crashes { get; init; }

    /// <summary>So many of three matches are lost.</summary>
    public int Losses { get; init; } = 1;

    public bool Wants(GameMenu menu) => Choice != ToDuels || menu is GameMenu.Saga or GameMenu.Pvp or GameMenu.GameOver;
}
