/*
 * Lists levels 11 to 40 as plain data, in three groups of ten that are each built around one
 * opponent boost: burn, then swap, then back one. Itinerary.Handmade places these rows between
 * those of FirstSteps and NewBoards. AdaptToChapter then gives each row a list of candidate boards
 * and targets, from which Level.Tune picks one by the benchmark's strength. What a row leaves out
 * follows from its number: the chapter, which is Usual for this whole range, the intended share of
 * wins, and an ordinary opponent's style. The numbers must run on without gaps, because Itinerary
 * looks up a level at index number - 1.
 */
namespace Levels.Journey;

/// <summary>Each boss's chest contains a new boost, which the next ten opponents have too.</summary>
static class BorrowedBoosts
{
    /// <summary>
    /// Level.IsBoss goes by the number, so a boss belongs on a multiple of ten. A boss borrows its
    /// first two boards from its own group, so editing an ordinary row can change the boss as well:
    /// for level 20, the pair (3, 6) leads to 20 - 10 + 3 = 13 and 20 - 10 + 6 = 16. Level 15 sets
    /// Wins to 86, where its position would give 80. Stores don't raise the target in the Usual
    /// chapter: at level 25 the player holds 5 of 22 stones and needs 17 more. Pits above nine use
    /// letters, so 3333A2 holds 24 stones.
    /// </summary>
    public static readonly Level[] Levels =
    [
        // Burn: full pits are no longer safe.
        new(11, "Opponents burn for the first time, on a board of fours") { Target = 20, Board = "544445", Boosts = "B" },
        new(12, "A pile of nine beside the store: sow it before it burns") { Target = 21, Board = "333339", Theirs = "333333", Boosts = "B" },
        new(13, "Two full pits in the middle, and only one Burn") { Target = 20, Board = "228822", Boosts = "B" },
        new(14, "Two in every pit: nothing here is worth burning") { Target = 12, Board = "222222", Boosts = "B" },
        new(15, "All your pits except the far one end in the store; theirs are full but clumsy") { Target = 22, Board = "554321", Theirs = "555555", Boosts = "B", Wins = 86 },
        new(16, "Most stones lie at the far end, and may burn on the way") { Target = 20, Board = "881214", Boosts = "B" },
        new(17, "Five in every pit, and two Burns") { Target = 26, Board = "555555", Boosts = "BB" },
        new(18, "Small pits behind, big ones in front: the first sows feed the other side") { Target = 20, Board = "112277", Boosts = "B" },
        new(19, "A short race that a single Burn decides") { Target = 13, Board = "345543", Boosts = "B" },
        new(20, "He is in a hurry, and burns every pile you build") { Target = 15, Board = "355553", Boosts = "B", Boss = "Bram", Style = "aggressorBot" },

        // Swap: a full pit may be exchanged for the one opposite.
        new(21, "They swap for the first time: watch the opposite pits") { Target = 20, Board = "424242", Boosts = "S" },
        new(22, "Full pits face empty ones, an invitation to swap") { Target = 18, Board = "606060", Theirs = "606060", Boosts = "S" },
        new(23, "One pit of ten, and both sides want it") { Target = 20, Board = "3333A2", Theirs = "333332", Boosts = "S" },
        new(24, "Steps of one and two: a swap gains little until somebody has sown") { Target = 15, Board = "343434", Theirs = "323232", Boosts = "S" },
        new(25, "You lead by five stones, but they have the fuller pits") { Target = 22, Board = "333333", Theirs = "444444", Stores = (5, 0), Boosts = "S" },
        new(26, "One to six stones in each pit, rising towards the store") { Target = 20, Board = "123456", Boosts = "S" },
        new(27, "A Swap and a Burn: keep nothing for later") { Target = 20, Board = "525252", Boosts = "SB" },
        new(28, "Your last pit is empty, and so it stays a trap for them") { Target = 20, Board = "555550", Boosts = "S" },
        new(29, "Two swaps, and ends that reach the store") { Target = 18, Board = "443344", Boosts = "SS" },
        new(30, "She has counted: if none of her pits ends in the store, she swaps for one that does") { Target = 15, Board = "244351", Boosts = "S", Boss = "Suri", Style = "opportunistBot" },

        // Back one: moving a pit's stones back by one pit may allow them to end in the store.
        new(31, "They use Back one for the first time: the twos beside the store can end in it again") { Target = 20, Board = "444422", Boosts = "P" },
        new(32, "Ones between fives: Back one makes a pit of six") { Target = 20, Board = "515151", Boosts = "P" },
        new(33, "Everything one stone too long for the store") { Target = 20, Board = "765432", Boosts = "P" },
        new(34, "All your pits fall one stone short: captures instead of extra moves") { Target = 19, Board = "543210", Theirs = "434343", Boosts = "P" },
        new(35, "A quiet board with a start of seven stones") { Target = 24, Board = "344443", Stores = (7, 3), Boosts = "P" },
        new(36, "Pairs of full and empty pits") { Target = 18, Board = "440044", Boosts = "P" },
        new(37, "Back one and Swap against a long row of fives") { Target = 25, Board = "455555", Boosts = "PS" },
        new(38, "Eight at the far end runs all the way round") { Target = 20, Board = "833333", Boosts = "P" },
        new(39, "All three boosts, one of each, and a good lead against them") { Target = 20, Board = "434434", Stores = (2, 0), Boosts = "BSP" },
        new(40, "He keeps his twos until you have spent yours") { Target = 16, Board = "622226", Boosts = "PB", Boss = "Otis", Style = "hardBot" },
    ];
}
