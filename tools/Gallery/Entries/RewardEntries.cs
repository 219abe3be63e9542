using Stagix;
using Varnolo.Players.Powerups;
using Type = Varnolo.Art.Type;

namespace Gallery;

static class RewardEntries
{
    private const int Columns = 3;

    public static readonly Entry[] All = [new("reward-icons", "the icons of prizes and offers, by their names", Icons)];

    private static IEnumerable<Stagenode> Icons()
    {
        yield return ArtEntries.Backdrop();
        var index = 0;
        foreach (var (name, sprite) in RewardSprites.Create().SpriteAssets)
        {
            yield return new(name, Rect.Around(-320 + index % Columns * 320, 720 - index / Columns * 340, 300, 300))
            {
                new Stagenode("Icon", Rect.Around(0, 30, 190, 190)) { new Picture(sprite) },
                new Stagenode("Name", Rect.Around(0, -110, 300, 50)) { new Label(CombinedText.Untranslated(name), Type.Name with { Size = 30 }) },
            };
            index++;
        }
    }
}
