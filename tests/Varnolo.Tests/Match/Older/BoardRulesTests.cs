/*
 * Checks the older rules on boards written as text: how a move changes stones and turn, which
 * moves are refused and when a match is decided. ParseBoard reads pits and store of the first
 * player, then of the second, and Describe writes the same format, so a case shows the board
 * before and after. Slots 0 to 6 are the first side, 7 to 13 the second, and each store is the
 * last of its side.
 */
using Varnolo.Match.Older;

namespace Varnolo.Tests.Match.Older;

public class BoardRulesTests
{
    private const int FirstPit = 0, UpdateCounter = 7;

    /// <summary>
    /// Any id gets terms, even an unknown one. The perk is free and everything else costs one
    /// stone.
    /// </summary>
    private readonly BoardRules _rules = new() { FindTerms = static id => new PowerupTerms(Cost: id == PowerupRule.Perk ? 0 : 1, Count: 1) };

    public BoardRulesTests() => _rules.Configure(new() { Player1Id = "A", Player2Id = "B" });

    [Fact]
    public void Board_hashes_are_the_same_on_every_machine()
    {
        var side = BoardStatePlayerSlots.Of([4, 4, 4, 4, 4, 4], 0, "");
        // Machines look up each other's moves by this hash, so a fixed value guards against any
        // change in how a board is hashed.
        Assert.Equal("c41b4d22934f6189298c7b02b3ab2ad3b4389900", new BoardState("A", side, side, 0).GetHash());
        var move = new BoardMove("A\"", 3, "boost_swap");
        Assert.Equal("""{"SlotIndex":3,"PowerupId":"boost_swap","PlayerId":"A\"","Timestamp":null,"IsSow":false}""", move.ToJson());
        Assert.True(BoardMove.TryParse(move.ToJson(), out var read) && read == move);
        // Empty text, the wrong kind of JSON, missing fields, a number too large for an int and a
        // slot given as text all return false instead of throwing.
        Assert.All(
            ["", "[]", "{}", """{"SlotIndex":99999999999,"PlayerId":"A"}""", """{"SlotIndex":"3","PlayerId":"A"}"""],
            static text => Assert.False(BoardMove.TryParse(text, out _)));
    }

    /// <summary>
    /// Slots count from the moving player's side: for B, 5 is board slot 12 and 9 is A's slot 2. In
    /// the first case nine stones from slot 5 pass the store and slots 7 to 12, skip store 13 and
    /// end in the empty slot 1. That stone and the two opposite, in slot 11, join the one in the
    /// store, which makes 4. The third case captures nothing, because the opposite pit is empty.
    /// </summary>
    [Theory]
    // Sowing skips the opponent's store, earns another turn if it ends in the player's own, and captures if it ends in one of their empty pits.
    [InlineData("A", 5, null, "0 0 0 0 0 9|0|1 1 1 1 1 1|0", "1 0 0 0 0 0|4|2 2 2 2 0 2|0", "B")]
    [InlineData("A", 5, null, "1 0 0 0 0 1|0|1 1 1 1 1 1|0", "1 0 0 0 0 0|1|1 1 1 1 1 1|0", "A")]
    [InlineData("A", 0, null, "1 0 0 0 0 1|0|1 1 1 1 0 1|0", "0 1 0 0 0 1|0|1 1 1 1 0 1|0", "B")]
    [InlineData("B", 5, null, "1 1 1 1 1 1|5|0 0 0 0 0 8|0", "2 2 2 2 2 0|5|0 0 0 0 0 0|4", "A")]
    // Boosts cost a stone and don't end the turn.
    [InlineData("A", 1, "boost_swap", "1 2 0 0 0 0|3|0 0 0 0 7 1|0", "1 7 0 0 0 0|2|0 0 0 0 2 1|0", "A")]
    [InlineData("A", 0, "boost_back_one", "4 2 0 0 0 0|3|0 0 0 0 7 1|5", "0 2 0 0 0 0|2|0 0 0 0 7 5|5", "A")]
    [InlineData("B", 9, "boost_incinerate", "0 0 6 0 0 0|3|0 0 0 0 7 1|5", "0 0 0 0 0 0|3|0 0 0 0 7 1|4", "B")]
    [InlineData("A", 1, "boost_bomb", "0 7 0 0 0 0|3|0 0 0 0 0 0|0", "1 0 1 0 0 0|2|0 0 0 1 1 1|0", "A")]
    [InlineData("A", 5, "boost_bomb", "0 7 0 0 0 1|3|0 0 0 0 0 0|0", "0 7 0 0 1 0|2|1 1 0 0 0 0|0", "A")]
    [InlineData("A", 0, "boost_vacuum", "0 7 0 0 0 1|3|2 0 0 0 0 0|0", "3 6 0 0 0 0|2|1 0 0 0 0 0|0", "A")]
    [InlineData("A", 7, "perk_take_ball", "0 7 0 0 0 1|3|2 0 0 0 0 0|0", "0 7 0 0 0 1|4|1 0 0 0 0 0|0", "A")]
    public void A_move_updates_the_board_and_the_next_player(string player, int slot, string? powerup, string before, string after, string nextPlayer)
    {
        var state = ParseBoard(before, player);
        var move = new BoardMove(player, slot, powerup);
        Assert.True(_rules.IsMoveValid(state, move));
        var steps = _rules.Play(state, move);
        Assert.Equal(after, Describe(steps[^1].State));
        Assert.Equal(nextPlayer, steps[^1].State.ActivePlayerId);

        // Applying only the transfers leads to the same board.
        var stones = state.ToCounts();
        foreach (var transfer in steps.SelectMany(static step => step.Transfers))
        {
            // Nowhere stands for stones that enter or leave the board. The bomb on slot 5 removes
            // one stone and the price of one, but puts new ones in slots 4, 7 and 8, so the total
            // grows from 11 to 12.
            if (transfer.From != Transfer.Nowhere) stones[transfer.From] -= transfer.Count;
            if (transfer.To != Transfer.Nowhere) stones[transfer.To] += transfer.Count;
        }
        Assert.Equal(steps[^1].State.ToCounts(), stones);
    }

    /// <summary>
    /// A is to move and pit 1 is empty. A's store of 9 covers the price of any boost, so the boosts
    /// are refused for their target or their unknown id, not for lack of stones.
    /// </summary>
    [Theory]
    [InlineData("B", 0, null)]
    [InlineData("C", 0, null)]
    [InlineData("A", 1, null)]
    [InlineData("A", 6, null)]
    [InlineData("A", 7, null)]
    [InlineData("A", -1, null)]
    [InlineData("A", 14, null)]
    [InlineData("A", 6, "boost_incinerate")]
    [InlineData("A", 7, "boost_swap")]
    [InlineData("A", 0, "boost_unknown")]
    public void Illegal_moves_are_refused(string player, int slot, string? powerup) =>
        Assert.False(_rules.IsMoveValid(ParseBoard("4 0 4 4 4 4|9|4 4 4 4 4 4|9", "A"), new(player, slot, powerup)));

    [Fact]
    public void Stones_keep_their_kind_when_they_move()
    {
        var state = ParseBoard("2 0 0 0 0 0|0|1 1 1 1 1 1|0", "A");
        var slots = state.ToSlots();
        slots[FirstPit] = new([new("Pebble", 2), new("Pearl", 1)]);
        slots[6] = new([new("Pearl", 1), new("Pebble", 3)]);
        state = state.With(slots);
        var sown = _rules.ApplyMove(state, new("A", 0));
        // Three stones are sown from slot 0, and the first kind in the pit leaves first, so slot 1
        // receives a pebble.
        Assert.Equal([new BallCollection("Pebble", 1)], sown[1].BallCollections!);
        // The pebble taken by the perk joins the pebbles already in the store, 3 + 1 = 4, and the
        // order of the kinds stays the same.
        Assert.Equal([new BallCollection("Pearl", 1), new("Pebble", 4)], _rules.ApplyMove(state, new("A", FirstPit, PowerupRule.Perk))[6].BallCollections!);
        Assert.Equal([new BallCollection("Pebble", 3), new("X", 1)], BallCollection.MergeCollections([new("", 2)], [new("Pebble", 1), new("X", 1)])!);
        Assert.Null(BallCollection.MergeCollections(null, null));
    }

    /// <summary>
    /// A null winner is a tie. Stones left in the pits don't count: at 3 to 3 the match is tied
    /// although the second player still has one.
    /// </summary>
    [Theory]
    [InlineData("1 0 0 0 0 0|8|1 0 0 0 0 0|3", 8, 0, 0)]
    [InlineData("1 0 0 0 0 0|8|1 0 0 0 0 0|8", 8, 0, null)]
    [InlineData("0 0 0 0 0 0|2|1 0 0 0 0 0|3", 0, 0, 1)]
    [InlineData("0 0 0 0 0 0|3|1 0 0 0 0 0|3", 8, 0, null)]
    [InlineData("1 0 0 0 0 0|9|1 0 0 0 0 0|3", 0, 6, 0)]
    public void Reaching_the_target_or_a_large_lead_or_emptying_a_side_decides_the_winner(string board, int target, int difference, int? winner)
    {
        Assert.Equal(winner, BoardVerdict.Judge(ParseBoard(board, "A"), target, difference)!.Value.Winner);
        // No verdict at all means that the match goes on. A target of 0 turns the target check
        // off, and a lead of 9 - 3 = 6 is below the default limit.
        Assert.Null(BoardVerdict.Judge(ParseBoard("1 0 0 0 0 0|9|1 0 0 0 0 0|3", "A"), 0));
    }

    /// <summary>
    /// The other store holds 3, so 32 leads by 29 and decides nothing, while 33 leads by exactly
    /// 30. At 45 both conditions hold, and the target takes precedence.
    /// </summary>
    [Theory]
    [InlineData(32, null)]
    [InlineData(33, VictoryType.Difference)]
    [InlineData(45, VictoryType.TargetReached)]
    public void A_lead_of_thirty_stones_wins_before_the_target_is_reached(int store, VictoryType? type) =>
        Assert.Equal(type, BoardVerdict.Judge(ParseBoard($"1 0 0 0 0 0|{store}|1 0 0 0 0 0|3", "A"), 45)?.Type);

    private static BoardState ParseBoard(string board, string player)
    {
        var parts = board.Split('|');
        return new(player, Side(parts[0], parts[1]), Side(parts[2], parts[3]), UpdateCounter);

        static BoardStatePlayerSlots Side(string pits, string store) =>
            BoardStatePlayerSlots.Of([.. pits.Split(' ').Select(int.Parse)], int.Parse(store), "Pebble");
    }

    private static string Describe(BoardState state)
    {
        var stones = state.ToCounts();
        return $"{string.Join(' ', stones[..6])}|{stones[6]}|{string.Join(' ', stones[7..13])}|{stones[13]}";
    }
}
