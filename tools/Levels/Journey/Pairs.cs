/*
 * Lists levels 101 to 200 as plain data, in ten groups of ten that each end with a boss. Nothing
 * is computed here: LevelTables.ToRow later turns each entry into a table row and adds the
 * strength that the benchmark found for its number. Recipe also uses these levels as models for
 * the generated ones, so level 211, for example, varies the board of level 131 and scales its
 * target to the stones. An edit here can therefore change levels far beyond 200, while the tuned
 * strengths, which are stored by level number, stay as they were until the benchmark runs again.
 */
namespace Levels.Journey;

/// <summary>Levels that combine two known ideas, and bosses who require both.</summary>
static class Pairs
{
    /// <summary>
    /// Seconds per turn for single levels in the last, mixed group, where only 191, 193 and 196 are
    /// played against the clock. The groups headed by short turns don't set it in their entries, so
    /// changing this value alters no entry there. ToRow copies a level's TurnSeconds to its row as
    /// it is.
    /// </summary>
    private const float ShortTurn = 10;

    /// <summary>
    /// A board has one character per pit, from the pit farthest from the store to the one beside
    /// it. Letters continue after 9, so A is 10, D is 13 and K is 20: "A86543" holds 36 stones.
    /// Theirs is read from the opponent's own view, and without it both sides get Board. Stores are
    /// (own, theirs), Starts is a fraction that overrides the tuned chance, even when it is 0, and
    /// each letter in Boosts is one boost, so "BB" gives two. Keep numbers consecutive and bosses
    /// tenth, because Recipe finds its models by position.
    /// </summary>
    public static readonly Level[] Levels =
    [
        // Few stones, heavy ends.
        new(101, "Fives at the ends and twos between: eighteen stones a side") { Target = 18, Board = "522225" },
        new(102, "Few stones, all in two pits") { Target = 17, Board = "900009" },
        new(103, "The near end holds half of yours, the far end half of theirs") { Target = 18, Board = "122238", Theirs = "832221" },
        new(104, "Ends of four and a soft slope") { Target = 17, Board = "432234" },
        new(105, "Twos with a seven far away, and a lead of four") { Target = 19, Board = "722222", Stores = (4, 0) },
        new(106, "One heavy end each, on opposite sides") { Target = 18, Board = "811233" },
        new(107, "Ones and twos between sixes: each one is a capture to come") { Target = 20, Board = "612216" },
        new(108, "A heavy end that burns leaves you ten stones") { Target = 16, Board = "811222", Boosts = "B" },
        new(109, "Sevens near the store, empty pits far from it") { Target = 17, Board = "002277" },
        new(110, "Sixteen stones a side, and he keeps the ends for last") { Target = 14, Board = "521125", Boss = "Ravi", Style = "hardBot" },

        // Heavy ends, short turns.
        new(111, "Sevens at the ends, and no time to count them round") { Target = 20, Board = "723227" },
        new(112, "Eight steps and eight stones: it ends across from your start") { Target = 20, Board = "843222" },
        new(113, "A near end of eight against the clock") { Target = 20, Board = "222438" },
        new(114, "Thirteen comes back to its own pit: know it, don't count it") { Target = 22, Board = "D22222" },
        new(115, "Sixes at the ends, a store that is half full") { Target = 25, Board = "633336", Stores = (6, 2) },
        new(116, "Your ends are heavy, theirs are light") { Target = 20, Board = "822228", Theirs = "255552" },
        new(117, "Nine, and eight, and little else") { Target = 20, Board = "911128" },
        new(118, "They use Back one on an end while your clock runs") { Target = 20, Board = "623326", Theirs = "623324", Boosts = "P" },
        new(119, "They begin with a ten beside their store, you with three in yours") { Target = 22, Board = "22333A", Stores = (3, 0), Starts = .2f },
        new(120, "She knows where every long sow ends") { Target = 16, Board = "743347", Boss = "Yara", Style = "opportunistBot" },

        // Many stones, empty middles.
        new(121, "Nines around two gaps") { Target = 28, Board = "990099" },
        new(122, "Eights and a gap: each long sow fills it") { Target = 30, Board = "888088" },
        new(123, "Twelve at the far end, two gaps, then sixes") { Target = 28, Board = "C00666" },
        new(124, "A gap for each of you, face to face") { Target = 28, Board = "770777", Theirs = "777077" },
        new(125, "Sevens and no gap for you; theirs stand open") { Target = 28, Board = "666666", Theirs = "770077" },
        new(126, "Gaps that fill from the left and empty from the right") { Target = 28, Board = "A080A6" },
        new(127, "Ten and ten, with two gaps between") { Target = 24, Board = "A2002A", Theirs = "A20028" },
        new(128, "A row of sevens with one gap; they can swap, but you are four ahead") { Target = 30, Board = "777707", Stores = (4, 0), Boosts = "S" },
        new(129, "Two walls of eight, two gaps") { Target = 28, Board = "088880" },
        new(130, "He is rich and still takes everything across from a gap") { Target = 18, Board = "880088", Boss = "Ivo", Style = "aggressorBot" },

        // One rich pit, few stones, no extra moves: only a capture wins the treasure.
        new(131, "Eight of eighteen stones in one pit") { Target = 17, Board = "222822" },
        new(132, "Ten in the second pit, ones and twos around it") { Target = 19, Board = "2A1222" },
        new(133, "The treasure lies beside your store and leaves with your first sow") { Target = 15, Board = "11111A" },
        new(134, "Yours is rich, theirs are many") { Target = 17, Board = "111911", Theirs = "323232" },
        new(135, "Two in each pit, and nine in your store") { Target = 23, Board = "222282", Stores = (9, 5) },
        new(136, "Nine between two ones, and both sides want it") { Target = 20, Board = "319133" },
        new(137, "Treasures across from ones: the player with the one takes the treasure") { Target = 18, Board = "282121", Theirs = "121282" },
        new(138, "They burn the only pit worth having") { Target = 14, Board = "221922", Boosts = "B" },
        new(139, "They begin, and your treasure is in reach") { Target = 16, Board = "122282", Starts = 0 },
        new(140, "She lets you fetch the treasure, and then takes it") { Target = 14, Board = "221822", Boss = "Zola", Style = "opportunistBot" },

        // Short turns, many stones.
        new(141, "Six in a pit, ten seconds a turn") { Target = 30, Board = "665666" },
        new(142, "Seven, six, five, seven, six, five") { Target = 30, Board = "765765" },
        new(143, "Nines lap the board before you have counted them") { Target = 32, Board = "939393" },
        new(144, "Fives behind, eights in front, and the clock") { Target = 32, Board = "555888" },
        new(145, "Sixes, and ten stones in your store already") { Target = 36, Board = "656666", Stores = (10, 6) },
        new(146, "Full against fuller") { Target = 30, Board = "777777", Theirs = "666666" },
        new(147, "Ten far away, then less and less") { Target = 30, Board = "A86543", Stores = (3, 0) },
        new(148, "Two Burns, and little time to empty your full pits") { Target = 28, Board = "776677", Boosts = "BB" },
        new(149, "Every second pit is full to the brim") { Target = 30, Board = "A2A2A2" },
        new(150, "He never looks at the clock") { Target = 18, Board = "766667", Boss = "Piet", Style = "hardBot" },

        // Empty middles, one rich pit.
        new(151, "A ten beside a gap: one sow and it lies open") { Target = 18, Board = "3A0033" },
        new(152, "The treasure across from a gap, on both sides") { Target = 18, Board = "330A33" },
        new(153, "Twelve at the far end, then nothing for a while") { Target = 18, Board = "C00033", Stores = (3, 0) },
        new(154, "Your treasure is safe until they fill the gap across") { Target = 18, Board = "33A330", Theirs = "330333" },
        new(155, "Only gaps for them, and a lead of three for you") { Target = 20, Board = "333933", Theirs = "500885", Stores = (3, 0) },
        new(156, "Two gaps between a treasure and the store") { Target = 18, Board = "339003" },
        new(157, "Thirteen comes home to its own pit, and captures") { Target = 23, Board = "32D131" },
        new(158, "They swap their gap for your treasure") { Target = 18, Board = "339033", Boosts = "S" },
        new(159, "One treasure and two ones against a full side") { Target = 15, Board = "01C010", Theirs = "323232" },
        new(160, "She digs where you forgot to look") { Target = 15, Board = "309033", Boss = "Amara", Style = "aggressorBot" },

        // Few stones, short turns.
        new(161, "Three in a pit: ten seconds are plenty, aren't they?") { Target = 18, Board = "333333" },
        new(162, "Ones, twos and threes: an extra move in every corner") { Target = 15, Board = "332233" },
        new(163, "Two in a pit, and a short race") { Target = 11, Board = "222222" },
        new(164, "Fives and empty pits") { Target = 15, Board = "505050" },
        new(165, "Four stones in the store already, and few to come") { Target = 18, Board = "323232", Stores = (4, 1) },
        new(166, "Twos on your side, more on theirs") { Target = 14, Board = "222222", Theirs = "323232", Stores = (3, 0) },
        new(167, "A stair down to the store, against a row of threes") { Target = 17, Board = "543210", Theirs = "333333" },
        new(168, "On a small board, Back one changes a lot") { Target = 16, Board = "432432", Boosts = "P" },
        new(169, "They begin, and you are four ahead") { Target = 19, Board = "333323", Stores = (4, 0), Starts = 0 },
        new(170, "He plays before you have sat down") { Target = 12, Board = "342243", Boss = "Finn", Style = "aggressorBot" },

        // Heavy ends, empty middles.
        new(171, "Nines at the ends, twos beside them") { Target = 20, Board = "920029" },
        new(172, "Sevens at the ends, ones as stepping stones") { Target = 16, Board = "701017" },
        new(173, "Eights at the ends, and threes between the gaps") { Target = 20, Board = "803038" },
        new(174, "Your heavy ends against their heavy middle") { Target = 20, Board = "820028", Theirs = "155551" },
        new(175, "Sixes at the ends, and a start of three stones") { Target = 23, Board = "631136", Stores = (3, 0) },
        new(176, "Both heavy pits at the far end") { Target = 20, Board = "880022" },
        new(177, "Both heavy pits next to the store") { Target = 20, Board = "310088", Stores = (3, 0) },
        new(178, "They burn one end, and you are down to the other") { Target = 16, Board = "830038", Boosts = "B" },
        new(179, "Two tens, and every other pit empty") { Target = 18, Board = "A00A00" },
        new(180, "She waits for your last stone to fall short") { Target = 14, Board = "730037", Boss = "Sana", Style = "opportunistBot" },

        // Many stones, one rich pit.
        new(181, "Fives and a thirteen") { Target = 30, Board = "55D555" },
        new(182, "Sixteen stones in one pit, and four in the others") { Target = 30, Board = "4444G4" },
        new(183, "The treasure at the far end is worth two rounds") { Target = 30, Board = "G55555" },
        new(184, "Yours lies in one pit, theirs in two") { Target = 30, Board = "555F55", Theirs = "5A555A" },
        new(185, "A treasure that is still to be made: sevens side by side") { Target = 30, Board = "577775" },
        new(186, "Fourteen faces fourteen") { Target = 30, Board = "55E555", Theirs = "555E55" },
        new(187, "Twenty beside the store: a gift or a trap") { Target = 30, Board = "33333K" },
        new(188, "They burn and they swap, and you have a treasure") { Target = 28, Board = "55C555", Theirs = "555555", Boosts = "BS" },
        new(189, "Three treasures each, and nothing in the other pits") { Target = 30, Board = "C0C0C0" },
        new(190, "He counts his treasure, not his moves") { Target = 18, Board = "56D555", Boss = "Gus", Style = "boostLoverBot", Boosts = "BSP" },

        // The last ten handmade levels bring back all ideas, and all opponents look far ahead.
        new(191, "Few stones, and half of them in one pit") { Target = 15, Board = "112911", TurnSeconds = ShortTurn },
        new(192, "Heavy ends and long sows") { Target = 30, Board = "955559" },
        new(193, "Gaps, a clock, and a fire") { Target = 18, Board = "550055", Boosts = "B", TurnSeconds = ShortTurn },
        new(194, "Many stones, and all in three pits") { Target = 28, Board = "B0B0B0", Boosts = "P" },
        new(195, "Seven in your store, on nearly the classic board") { Target = 24, Board = "445444", Stores = (7, 5) },
        new(196, "One rich pit across from one rich pit, and time runs") { Target = 20, Board = "32A323", Theirs = "32A322", TurnSeconds = ShortTurn },
        new(197, "Every pit ends in the store, yours and theirs") { Target = 20, Board = "654321", Starts = .4f },
        new(198, "They have every boost, against sixes") { Target = 28, Board = "666667", Boosts = "BSP" },
        new(199, "A small board for old hands: twos and threes, and two in your store") { Target = 14, Board = "233232", Stores = (2, 0) },
        new(200, "Level 200: three rounds on the classic board against the strongest boss") { Target = 18, Boss = "Hedda", Style = "hardBot", Boosts = "BSP" },
    ];
}
