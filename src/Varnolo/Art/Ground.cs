using SkiaSharp;

namespace Varnolo.Art;

/// <summary>The material of a landscape's islands.</summary>
/// <param name="Top">The lit ground.</param>
/// <param name="Skirt">The part that hangs over the edge.</param>
/// <param name="Body">The outline of the rock, on an island of 200 by 150.</param>
/// <param name="Edge">The outline of the ground, with the skirt.</param>
/// <param name="Plant">Paints the plant at the left of the island.</param>
public sealed record Ground(SKColor Top, SKColor Skirt, SKColor Rock, string Body, string Edge, Action<SKCanvas, Ground>? Plant)
{
    /// <summary>The accent colour, for example of a flower or a mushroom cap.</summary>
    public SKColor Bloom { get; init; }

    public static readonly Ground Meadow = new(
        Top: new(0xB9, 0xD8, 0x7A), Skirt: new(0x6F, 0xA8, 0x62), Rock: new(0xA8, 0x62, 0x58),
        Body: "M8 36 C10 66 42 76 60 94 C74 110 84 142 102 142 C118 142 124 114 142 96 C158 78 190 70 192 36 Z",
        Edge: "M3 34 C3 14 50 6 100 6 C150 6 197 14 197 34 C197 50 186 58 178 52 C172 47 168 67 156 67 C146 67 146 56 138 57 C129 58 128 79 114 79 C102 79 102 61 92 60 C82 59 80 71 68 70 C57 69 58 55 48 54 C38 53 36 61 26 59 C12 56 3 48 3 34 Z",
        IslandArt.Tree);

    public static readonly Ground Coral = new(
        Top: new(0xFF, 0xE2, 0xB4), Skirt: new(0xE0, 0x86, 0xC4), Rock: new(0x8E, 0x4F, 0xB4),
        Body: "M12 36 C6 66 30 80 52 90 C72 100 76 136 100 136 C124 136 128 100 148 90 C170 80 194 66 188 36 Z",
        Edge: "M2 36 C2 14 50 6 100 6 C150 6 198 14 198 36 C198 52 184 58 176 52 C172 66 154 68 148 59 C142 74 122 76 116 64 C110 78 90 78 84 64 C78 76 58 74 52 59 C46 68 28 66 24 52 C16 58 2 52 2 36 Z",
        IslandArt.Coral);

    public static readonly Ground Moss = new(
        Top: new(0xA6, 0xDC, 0x8A), Skirt: new(0x3E, 0xA0, 0x82), Rock: new(0x80, 0x5E, 0x6E),
        Body: "M10 36 C8 60 34 72 44 88 C54 104 52 126 66 130 C78 132 76 112 88 112 C100 112 96 146 108 146 C120 146 118 112 130 108 C142 104 142 124 152 118 C164 108 160 88 172 76 C184 66 192 54 190 36 Z",
        Edge: "M3 34 C3 14 50 6 100 6 C150 6 197 14 197 34 C197 52 186 66 180 54 C176 46 170 82 160 82 C150 82 152 56 142 58 C132 60 134 70 124 70 C114 70 114 60 104 60 C94 60 94 88 83 88 C72 88 74 60 64 58 C54 56 54 74 44 72 C34 70 36 54 26 56 C14 60 3 48 3 34 Z",
        IslandArt.Toadstool) { Bloom = new(0xFF, 0x8A, 0x62) };

    public static readonly Ground Snow = new(
        Top: new(0xF6, 0xFA, 0xFF), Skirt: new(0xBC, 0xD4, 0xF6), Rock: new(0x7A, 0x8C, 0xCC),
        Body: "M12 36 L30 78 L48 84 L62 118 L80 112 L100 146 L118 110 L136 116 L152 84 L172 76 L188 36 Z",
        Edge: "M3 34 C3 14 50 6 100 6 C150 6 197 14 197 34 C197 46 188 52 182 52 L176 74 L168 54 L156 58 L148 86 L139 60 L124 62 L116 76 L108 62 L92 62 L84 90 L75 61 L60 60 L52 74 L44 58 L32 55 L25 72 L19 52 C10 50 3 44 3 34 Z",
        IslandArt.Fir) { Bloom = new(0x4A, 0x92, 0xA0) };

    public static readonly Ground Sand = new(
        Top: new(0xFF, 0xDF, 0xA4), Skirt: new(0xEC, 0xA4, 0x62), Rock: new(0xB4, 0x62, 0x58),
        Body: "M10 36 V58 C20 66 34 62 38 74 C42 88 58 84 62 98 C66 112 82 108 86 124 C90 142 112 142 116 124 C120 108 134 112 138 98 C142 84 158 88 162 74 C166 62 180 66 190 58 V36 Z",
        Edge: "M3 34 C3 14 50 6 100 6 C150 6 197 14 197 34 C197 46 190 54 178 55 C160 58 150 66 132 66 C112 66 106 58 88 60 C70 62 62 68 46 64 C34 61 28 56 20 55 C10 53 3 46 3 34 Z",
        IslandArt.Cactus) { Bloom = new(0x5A, 0xB0, 0x80) };

    public static readonly Ground Garden = new(
        Top: new(0xD2, 0xF2, 0x90), Skirt: new(0x6E, 0xC8, 0x74), Rock: new(0xD0, 0xA4, 0xDC),
        Body: "M10 36 C8 70 48 74 62 98 C72 116 84 140 100 140 C116 140 128 116 138 98 C152 74 192 70 190 36 Z",
        Edge: "M3 34 C3 14 50 6 100 6 C150 6 197 14 197 34 A15 15 0 0 1 170 50 A15 15 0 0 1 143 58 A16 16 0 0 1 115 63 A16 16 0 0 1 85 63 A16 16 0 0 1 57 58 A15 15 0 0 1 30 50 A15 15 0 0 1 3 34 Z",
        IslandArt.Blossom) { Bloom = new(0xFF, 0x9E, 0xC6) };

    /// <summary>Returns the ground in faded colours, for islands that the player hasn't reached.</summary>
    public Ground Faded(SKColor fadedColour) => this with
    {
        Top = fadedColour.Toward(SKColors.White, .32f), Skirt = fadedColour.Toward(SKColors.White, .1f),
        Rock = fadedColour.Toward(Palette.Night, .15f), Bloom = fadedColour.Toward(SKColors.White, .18f),
    };

    /// <summary>Returns the ground in hazy colours for the islands of landmarks, so that they stay in the background.</summary>
    public Ground Hazy(SKColor haze) => this with
    {
        Top = Top.Toward(haze, .14f), Skirt = Skirt.Toward(haze, .14f), Rock = Rock.Toward(haze, .25f), Bloom = Bloom.Toward(haze, .14f),
    };

    public Ground Boss => this with { Top = new(0xFF, 0x9E, 0x7E), Skirt = new(0xD8, 0x54, 0x58), Rock = new(0x8A, 0x3A, 0x5E), Plant = null };
}
