using SkiaSharp;

namespace Varnolo.Art;

/// <summary>What the islands of a landscape are made of.</summary>
/// <param name="Top">The lit ground.</param>
/// <param name="Skirt">What hangs over the edge.</param>
/// <param name="Plant">What grows at the left of an island of 200 by 150.</param>
public sealed record Ground(SKColor Top, SKColor Skirt, SKColor Rock, string Body, string Edge, Action<SKCanvas, Ground>? Plant)
{
    public static readonly Ground Meadow = new(new(0xB9, 0xD8, 0x7A), new(0x6F, 0xA8, 0x62), new(0xA8, 0x62, 0x58),
        "M8 36 C10 66 42 76 60 94 C74 110 84 142 102 142 C118 142 124 114 142 96 C158 78 190 70 192 36 Z",
        "M3 34 C3 14 50 6 100 6 C150 6 197 14 197 34 C197 50 186 58 178 52 C172 47 168 67 156 67 C146 67 146 56 138 57 C129 58 128 79 114 79 C102 79 102 61 92 60 C82 59 80 71 68 70 C57 69 58 55 48 54 C38 53 36 61 26 59 C12 56 3 48 3 34 Z",
        IslandArt.Tree);

    public static readonly Ground Coral = new(new(0xFF, 0xE2, 0xB4), new(0xE0, 0x86, 0xC4), new(0x8E, 0x4F, 0xB4),
        "M12 36 C6 66 30 80 52 90 C72 100 76 136 100 136 C124 136 128 100 148 90 C170 80 194 66 188 36 Z",
        "M2 36 C2 14 50 6 100 6 C150 6 198 14 198 36 C198 52 184 58 176 52 C172 66 154 68 148 59 C142 74 122 76 116 64 C110 78 90 78 84 64 C78 76 58 74 52 59 C46 68 28 66 24 52 C16 58 2 52 2 36 Z",
        IslandArt.Finger);

    /// <summary>The same land before anybody has been there: the colours sleep.</summary>
    public Ground Asleep(SKColor dream) => this with { Top = dream.Toward(SKColors.White, .32f), Skirt = dream.Toward(SKColors.White, .1f), Rock = dream.Toward(Palette.Night, .15f) };

    /// <summary>Softened by the air, as landmarks are, so that they stay behind the road.</summary>
    public Ground Hazy(SKColor air) => this with { Top = Top.Toward(air, .14f), Skirt = Skirt.Toward(air, .14f), Rock = Rock.Toward(air, .25f) };

    public Ground Boss => this with { Top = new(0xFF, 0x9E, 0x7E), Skirt = new(0xD8, 0x54, 0x58), Rock = new(0x8A, 0x3A, 0x5E), Plant = null };
}
