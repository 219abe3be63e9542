/*
 * Lists levels 41 to 100 as plain data, in six groups of ten that each explore one shape of board
 * or one change of rules. Itinerary.Handmade appends them after BorrowedBoosts, and their order
 * must match their numbers, because tuning finds a boss's earlier levels by index. The rules
 * themselves aren't written in the rows: Chapter.Of derives them from the number, with no captures
 * from 41, turns of ten seconds from 61, a sprint from 91 and the usual rules in between. Moving a
 * row to another group therefore changes its rules, its target and, for an ordinary level, its
 * opponent's style.
 */
namespace Levels.Journey;

/// <summary>Ten levels for each new kind of board, including a boss who plays on the same kind.</summary>
static class NewBoards
{
    /// <summary>
    /// AdaptToChapter replaces Target where the chapter has a fixed one, and adds the larger store
    /// to it. Level 41 says 19 but gets 10 + 2 = 12, level 45 gets 10 + 3 = 13, and level 91 gets
    /// 8. Elsewhere Target stands and a lead shortens the round: level 65 starts with 6 of 24,
    /// which leaves 18. Starts = 0 gives the opponent the first move. Without Theirs both sides
    /// share Board, so 22E222, where E is 14, puts 48 stones in play. Each boss names its own
    /// Style, since Faces serves only ordinary levels.
    /// </summary>
    public static readonly Level[] Levels =
    [
        // Few stones and no captures: one side soon has no stones left, and then the fuller store wins.
        new(41, "Threes, a four beside the store and two stones in it, and nobody can capture") { Target = 19, Board = "333334", Stores = (2, 0) },
        new(42, "Few stones, and most of them far from home") { Target = 18, Board = "543321" },
        new(43, "Few stones, and most of them next to the store") { Target = 18, Board = "123345", Theirs = "123344" },
        new(44, "Ones and sixes alternate") { Target = 17, Board = "161616" },
        new(45, "You have three more, they have the first move") { Target = 18, Board = "332333", Stores = (3, 0), Starts = 0 },
        new(46, "A full middle with bare ends") { Target = 18, Board = "036630" },
        new(47, "Six pits, three of them empty") { Target = 18, Board = "070605" },
        new(48, "Twos in every pit but one, which decides the match") { Target = 16, Board = "222228", Theirs = "222227" },
        new(49, "Three in a pit again, and now they burn; you are two ahead") { Target = 19, Board = "333333", Theirs = "333332", Stores = (2, 0), Boosts = "B" },
        new(50, "You don't see her coming: she empties her side when she leads") { Target = 16, Board = "423324", Boss = "Tove", Style = "hardBot" },

        // Heavy ends: the stones of the far pit go all the way round, those of the near one fill the other pits.
        new(51, "Seven at both ends, two between") { Target = 20, Board = "722227" },
        new(52, "Nine at the far end, to go all the way round") { Target = 20, Board = "933222" },
        new(53, "Nine at the near end: most of it goes to the opponent") { Target = 20, Board = "223229" },
        new(54, "Light ends against heavy ones") { Target = 20, Board = "255552", Theirs = "722227", Stores = (3, 0) },
        new(55, "Your heavy end is the near one, theirs the far one") { Target = 21, Board = "123337", Theirs = "733321" },
        new(56, "Eight, one, one, one, one, eight") { Target = 19, Board = "811118" },
        new(57, "Ends of six, ones beside them, and fives between") { Target = 21, Board = "615516" },
        new(58, "They use Back one to move their near end back into the row") { Target = 20, Board = "622226", Theirs = "622225", Boosts = "P" },
        new(59, "Ten at one end and nothing at the other") { Target = 20, Board = "A33330" },
        new(60, "One more round, and one more: heavy ends that never run out") { Target = 17, Board = "733337", Boss = "Nilo", Style = "aggressorBot" },

        // Ten seconds a turn.
        new(61, "The clock joins in, on a board that is nearly classic") { Target = 20, Board = "454444" },
        new(62, "Chains take time: there are extra moves everywhere") { Target = 22, Board = "654322" },
        new(63, "Little to count in ten seconds") { Target = 14, Board = "232323" },
        new(64, "Every pit has a different number") { Target = 20, Board = "274153" },
        new(65, "Time to breathe: you lead by six") { Target = 24, Board = "443444", Stores = (6, 0) },
        new(66, "Captures hide on both sides") { Target = 18, Board = "504030" },
        new(67, "Fives against the clock") { Target = 25, Board = "555565" },
        new(68, "They swap while you count") { Target = 20, Board = "453354", Boosts = "S" },
        new(69, "They begin, and the clock runs") { Target = 18, Board = "353535", Starts = 0 },
        new(70, "The last pit is hers, and so is the clock") { Target = 15, Board = "445533", Boss = "Mira", Style = "opportunistBot" },

        // Many stones: long sows and large captures.
        new(71, "Six in every pit") { Target = 30, Board = "666666" },
        new(72, "A soft slope from seven to five") { Target = 28, Board = "766555" },
        new(73, "Fives far from the store, sevens near it: the first sows give stones away") { Target = 30, Board = "555777" },
        new(74, "Eights and fours alternate") { Target = 30, Board = "848484" },
        new(75, "Sixes against fives: you have more stones for once") { Target = 30, Board = "666666", Theirs = "555555" },
        new(76, "A valley: nines at the ends, threes between") { Target = 30, Board = "963369" },
        new(77, "A hill: nines between, threes at the ends") { Target = 30, Board = "369963" },
        new(78, "Sixes that burn") { Target = 28, Board = "667666", Boosts = "BB" },
        new(79, "One gap in a wall of sevens") { Target = 30, Board = "777077" },
        new(80, "Her store is never full enough") { Target = 18, Board = "667766", Boss = "Juno", Style = "hardBot" },

        // Empty middles: every last stone may capture.
        new(81, "Two empty pits in the middle, fives around them") { Target = 18, Board = "550055" },
        new(82, "Two empty pits, and ones beside the sevens") { Target = 18, Board = "710017" },
        new(83, "Your gaps face their full pits") { Target = 18, Board = "440044", Theirs = "334433" },
        new(84, "Their gaps face your full pits") { Target = 18, Board = "335533", Theirs = "550055" },
        new(85, "A single gap, and everything can reach it") { Target = 18, Board = "432043" },
        new(86, "Sixes far, ones near, nothing between") { Target = 16, Board = "660011" },
        new(87, "Twos far, sixes near, nothing between") { Target = 19, Board = "220066" },
        new(88, "They fill a gap with Back one") { Target = 18, Board = "540045", Boosts = "P" },
        new(89, "Two gaps that wander as you sow") { Target = 18, Board = "402540" },
        new(90, "He leaves you the gaps and takes what lies across") { Target = 14, Board = "530035", Boss = "Kofi", Style = "opportunistBot" },

        // One rich pit, and only eight stones to win: a race for the treasure.
        new(91, "Twelve in the first pit: twice round your own side") { Target = 19, Board = "C22222" },
        new(92, "Twelve beside the store: one for you, eleven to share") { Target = 19, Board = "12322C" },
        new(93, "Thirteen goes round and ends where it began") { Target = 24, Board = "22D222" },
        new(94, "Only you are rich, and they are after it") { Target = 20, Board = "222A22", Theirs = "333333" },
        new(95, "Only they are rich, and their treasure lies across from a gap") { Target = 18, Board = "430344", Theirs = "333A22" },
        new(96, "A treasure each, face to face") { Target = 20, Board = "22A222", Theirs = "222A22" },
        new(97, "Ones around a ten") { Target = 14, Board = "111A11" },
        new(98, "They burn treasures") { Target = 19, Board = "433843", Boosts = "B" },
        new(99, "Two treasures on each side") { Target = 24, Board = "2922A2" },
        new(100, "Level 100: she guards fourteen in a single pit") { Target = 16, Board = "22E222", Boosts = "S", Boss = "Lotte", Style = "aggressorBot" },
    ];
}
