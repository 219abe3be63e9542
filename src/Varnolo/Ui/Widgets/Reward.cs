using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A reward or an item for sale, as shown to the player.</summary>
/// <param name="Amount">How many or for how long, for example "250", "×3" or "1 h".</param>
public sealed record Reward(Sprite Picture, CombinedText Amount)
{
    public Reward(Sprite picture) : this(picture, CombinedText.Empty) { }

    /// <summary>The number to show on the picture's corner if <see cref="Amount"/> contains a name, or 0 for none.</summary>
    public int Count { get; init; }

    public static Reward Gems(int amount) => new(GemArt.Gem, Numbers.Write(amount));

    public static Reward Coins(int amount) => new(TreasureArt.Coin, Numbers.Write(amount));

    public static Reward Lives(int amount) => new(TreasureArt.Heart, Numbers.Times(amount));
}
