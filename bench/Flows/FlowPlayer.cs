using Varnolo.Ui.Navigation;

namespace Bench.Flows;

/// <summary>A kind of simulated player.</summary>
/// <param name="StartCheats">The cheats that give the player their initial items, unless they are a newcomer.</param>
sealed record FlowPlayer(string Name, string StartCheats)
{
    public static readonly FlowPlayer[] All =
    [
        new("usual", "gems 300, boosts 2, lives 5"),
        new("green", "gems 300, boosts 2, lives 5")
        {
            PreferredButtons = ["Cover", "Main", "MainButton", "Stone"], IgnoresPreferenceEvery = 30, Buys = false,
        },
        new("hasty", "gems 300, boosts 2, lives 5") { IsHasty = true },
        new("leaving", "lives 5") { LeavesEvery = 20, Buys = false },
        new("crashing", "gems 300, boosts 2, lives 5") { LeavesEvery = 12, Crashes = true },
        new("poor", "gems 0") { LossesInThree = 2, Buys = false },
        new("duelling", "gems 300, boosts 2, lives 5")
        {
            PreferredButtons = ["DUEL", "PLAY"], IgnoresPreferenceEvery = 4, PreferenceMenus = [GameMenu.Saga, GameMenu.Pvp, GameMenu.GameOver],
        },
        new("older", "gems 300, lives 5") { Board = "older" },
    ];

    /// <summary>The names or texts of buttons that the player presses whenever they are available, in order of preference.</summary>
    public string[] PreferredButtons { get; init; } = [];

    /// <summary>On average, the player ignores <see cref="PreferredButtons"/> once in this many presses.</summary>
    public int IgnoresPreferenceEvery { get; init; } = 1;

    /// <summary>The menus where the player looks for <see cref="PreferredButtons"/>, or null for all.</summary>
    public GameMenu[]? PreferenceMenus { get; init; }

    /// <summary>The board for the player's matches: "newer" or "older".</summary>
    public string Board { get; init; } = "newer";

    /// <summary>Whether the player taps quickly, often twice or on two buttons at once.</summary>
    public bool IsHasty { get; init; }

    /// <summary>Whether the player spends money in the store.</summary>
    public bool Buys { get; init; } = true;

    /// <summary>The average number of steps before the player quits the program.</summary>
    public int LeavesEvery { get; init; } = 150;

    /// <summary>Whether the program crashes right after a tap, rather than being closed normally.</summary>
    public bool Crashes { get; init; }

    /// <summary>How many of every three matches the player loses.</summary>
    public int LossesInThree { get; init; } = 1;

    public bool HasPreferenceIn(GameMenu menu) => PreferenceMenus == null || PreferenceMenus.Contains(menu);
}
