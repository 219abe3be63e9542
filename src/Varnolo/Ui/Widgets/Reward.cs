using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Something granted or sold, as it is shown.</summary>
/// <param name="Amount">How many or for how long: 250, ×3, 1 h.</param>
public sealed record Reward(Sprite Picture, CombinedText Amount)
{
    public Reward(Sprite picture) : this(picture, CombinedText.Empty) { }

    /// <summary>Hangs on the picture's corner where a name stands in the amount's place; 0 for nothing.</summary>
    public int Count { get; init; }

    public static Reward Gems(int amount) => new(GemArt.Gem, Numbers.Write(amount));

    public static Reward Coins(int amount) => new(TreasureArt.Coin, Numbers.Write(amount));

    public static Reward Lives(int amount) => new(TreasureArt.Heart, Numbers.Times(amount));
}
