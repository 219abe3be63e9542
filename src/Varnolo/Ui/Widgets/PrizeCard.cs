using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A single large card for something that the player has just won, with its name and rarity.</summary>
public sealed class PrizeCard(Reward reward, CombinedText name, RarityLook rarity) : Widget
{
    public bool IsNew { get; init; }

    public override Vector2 PreferredSize => new(528, 704);

    protected override void Build()
    {
        var half = Node.Size / 2;
        var width = Node.Size.X - 88;
        Node.Add(new Picture(CardArt.Card(rarity)));
        var amount = reward.Amount.ToEnglish();
        // Prizes without an amount, such as clothes, fill the space where it would be.
        var hasAmount = amount.Length > 0;
        var pictureArea = hasAmount ? Rect.Around(0, half.Y - 216, 272, 272) : Rect.Around(0, half.Y - 260, 400, 400);
        var nameY = hasAmount ? 282 : 166;
        Node.Add(new Stagenode("Picture", pictureArea) { new Picture(reward.Picture) });
        // Two lines of capitals can be close together, but Arabic letters would touch.
        var lineHeight = PlayerCulture.IsRightToLeft ? 1.2f : .95f;
        Node.Add(new Stagenode("Name", Rect.Around(0, nameY - half.Y, width, 128))
        {
            new Label(name, Typography.Bold(FontSize.Action) with { LineHeight = lineHeight }) { Fit = TextFit.WrapAndShrink },
        });
        Node.Add(new Stagenode("Amount", Rect.Around(0, -half.Y + 144, width, 144))
        {
            new Label(reward.Amount, Typography.Bold(amount.Any(char.IsLetter) ? FontSize.Headline : FontSize.Prize)) { Fit = TextFit.Shrink },
        });
        AddTag(new Tag(rarity.Name, rarity.Tag), new(0, -half.Y), 0);
        if (IsNew) AddTag(new Tag(Phrases.CardNew), half - new Vector2(48, 40), 12);
    }

    private void AddTag(Tag tag, Vector2 position, float degrees) => Node.Add(tag.In(Rect.Around(position, tag.PreferredSize)).Turned(degrees));
}
