using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Cosmetics;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>
/// A large preview of the selected skin in the colour of its rarity, with a description and a button to use it. In wide windows, the skin lies sideways above
/// them, as boards do in a match.
/// </summary>
sealed class SkinPreview : Widget
{
    /// <summary>The space that the picture of a sideways skin leaves on each side, because the shadow of such a large skin reaches beyond the bleed.</summary>
    private const float ShadowSpace = 128;

    private static readonly Rect UprightSkin = Rect.Around(-256, 314, 374, 622), SidewaysSkin = Grid.Box(-38, 58, 1156, 747);

    /// <summary>A halo with rays, painted as one coloured picture. Blending such large pictures additively would take ten times as long.</summary>
    private static readonly SpriteSet<RarityLook> Lights = new(static rarity => new((canvas, area) =>
    {
        var light = rarity.Colour.Toward(SKColors.White, .25f);
        var centre = new SKPoint(area.MidX, area.MidY);
        using (var halo = Painters.Round(centre, area.Width * .48f, light.WithAlpha(235), light.WithAlpha(115), light.WithAlpha(0)))
        using (var paint = new SKPaint { IsAntialias = true, Shader = halo, IsDither = true })
            canvas.DrawOval(area, paint);
        CardArt.PaintRays(canvas, centre, area.Width / 2, rarity.Colour.Toward(SKColors.White, .6f).WithAlpha(80));
    }));

    /// <summary>Slightly rotated pictures. Rotating such a large picture every frame would take ten times as long.</summary>
    private static readonly SpriteSet<Sprite> Tilted = new(static image => new((canvas, area) =>
    {
        if (BoardArt.IsSideways(area)) area.Inflate(-ShadowSpace, -ShadowSpace);
        canvas.RotateDegrees(-6, area.MidX, area.MidY);
        image.PaintOn(canvas, area);
    }) { Bleed = image.Bleed + 36 });

    /// <summary>The style of the description. It has a shadow, because the sky behind the text is bright.</summary>
    private static readonly TextStyle Description = Typography.Text with { Size = FontSize.Tag, Shadow = Palette.Night.WithAlpha(190), ShadowBlur = .1f };

    private static readonly Clip Arrival = new(
        new(ClipProperty.X, Curve.Between(-70, 0, .26f, Curve.Settle)),
        new(ClipProperty.Opacity, Curve.Between(0, 1, .1f)));

    private readonly Picture _light = new(), _image = new();
    private readonly ClipPlayer _arrival = new(Arrival);
    private readonly RarityTag _rarityTag = new();
    private readonly Label _itemName = new(Typography.Bold(FontSize.Headline)) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
    private readonly Label _text = new(Description) { Fit = TextFit.WrapAndShrink };
    private readonly MainButton _equipButton = new(CombinedText.Empty);

    /// <summary>Reports taps on the button, with the skin that is shown.</summary>
    public EquipTouchable EquipTouchable { get; } = new();

    public override Vector2 PreferredSize => Canvas.Size;

    public static RarityLook FindRarity(string name) =>
        Array.Find(RarityLook.All, look => look.Id.Equals(name, StringComparison.OrdinalIgnoreCase)) ?? RarityLook.Common;

    /// <summary>Paints the images before they are needed.</summary>
    public static Stagenode PaintAhead(IEnumerable<Sprite> images) =>
        PagePart.PaintAhead(images.Select(static image => BuildSkin(new("Image") { new Picture(Tilted[image]) })));

    public void Show(BaseCollectible collectible, Cosmetic skin, Sprite image)
    {
        _light.Sprite = Lights[FindRarity(skin.Rarity)];
        _rarityTag.UpdateText(skin.Rarity);
        _itemName.Phrase = CombinedText.FromTable(skin.ItemName).ToUpper();
        _text.Phrase = CombinedText.FromTable(skin.FlavorDescription);
        if (_image.Sprite != Tilted[image] && _image.IsOnNode) _arrival.Play();
        _image.Sprite = Tilted[image];

        EquipTouchable.Collectible = collectible;
        _equipButton.Text = DescribeEquipButton(collectible, skin);
        _equipButton.IsInteractable = collectible is { IsUnlocked: true, IsEquipped: false };
    }

    private static CombinedText DescribeEquipButton(BaseCollectible collectible, Cosmetic skin)
    {
        if (!collectible.IsUnlocked) return CombinedText.FromTable(skin.UnlockDescription, skin.UnlockLevel).ToUpper();
        return collectible.IsEquipped ? Phrases.CollectionEquipped : Phrases.CollectionEquip;
    }

    protected override void Build()
    {
        Node.Add(Grid.At("Light", -216, 136, 1000, 1000, _light, new ResizesInWideWindows(static _ => Rect.Around(SidewaysSkin.Center, new(1300)))));
        Node.Add(BuildSkin(new("Image") { _image, _arrival }));
        Node.Add(new Stagenode("Title")
        {
            new MovesInWideWindows(from: Grid.Box(552, 376, 488, 296), to: Grid.Box(40, 800, 488, 296)), new RtlLayout(),
            _rarityTag.At(552, 376),
            Grid.At("Name", 552, 456, 488, 216, _itemName),
        }.Fill());
        Node.Add(new Stagenode("Use")
        {
            new MovesInWideWindows(from: Grid.Box(552, 720, 488, 272), to: Grid.Box(552, 800, 488, 272)), new RtlLayout(),
            _equipButton.At(552, 720, 488),
            Grid.At("Words", 552, 896, 488, 96, _text),
        }.Fill());
        _equipButton.Node.Add(EquipTouchable);
        Node.Add(new RtlLayout());
    }

    /// <summary>Puts the image of a skin in its place.</summary>
    private static Stagenode BuildSkin(Stagenode image) => new("Skin", UprightSkin) { new ResizesInWideWindows(static _ => SidewaysSkin), image.Fill() };
}

/// <summary>The name of a rarity in its colour.</summary>
internal sealed class RarityTag : Widget
{
    /// <summary>A node for each rarity, by its ID. Only one is active.</summary>
    private readonly Dictionary<string, Stagenode> _tags = [];

    public override Vector2 PreferredSize => new(488, 64);

    /// <summary>Shows the tag of a rarity, or none if the rarity is unknown.</summary>
    public void UpdateText(string rarity)
    {
        foreach (var (id, tag) in _tags) tag.Active = id.Equals(rarity, StringComparison.OrdinalIgnoreCase);
    }

    protected override void Build()
    {
        foreach (var look in RarityLook.All)
        {
            var tag = new Tag(look.Name, look.Tag);
            var size = tag.PreferredSize;
            var node = tag.In(Rect.Around((size.X - Node.Size.X) / 2, 0, size.X, size.Y));
            _tags[look.Id] = node;
            Node.Add(node);
        }
        Node.Add(new RtlLayout());
    }
}
