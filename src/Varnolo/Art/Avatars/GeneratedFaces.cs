using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>Generates a face from a person's name. The same name always gets the same face, on every machine.</summary>
static class GeneratedFaces
{
    private static readonly (uint Skin, uint[] Hair)[] Complexions =
    [
        (0xFCE3D0, [0xD86A2B, 0xF3CB74, 0xE8A43C, 0x7A351F, 0xC9402F]), (0xF6D0B1, [0x7A351F, 0xF3CB74, 0x5C3523, 0x241B2A, 0xA5642F, 0xD86A2B]),
        (0xEDBD95, [0x241B2A, 0x5C3523, 0x7A351F, 0xA5642F, 0xE8A43C]), (0xE2AB7C, [0x241B2A, 0x3F281F, 0x5C3523, 0x7A351F]),
        (0xD39462, [0x241B2A, 0x3F281F, 0x5C3523]), (0xBC7D50, [0x241B2A, 0x3F281F, 0x5C3523]), (0xA06843, [0x241B2A, 0x3F281F, 0x7A351F]),
        (0x85543A, [0x241B2A, 0x3F281F]), (0x6B4330, [0x241B2A, 0x3F281F, 0xD86A2B]), (0x543327, [0x241B2A, 0x3F281F]),
    ];

    /// <summary>Hairstyles that go well with a beard. The next list is for everyone else. Repeated entries are more likely.</summary>
    private static readonly string[] ShortHair =
    [
        "hair_short", "hair_buzz", "hair_quiff", "hair_spikes", "hair_curls", "hair_mohawk", "hair_topknot", "hair_locs", "hair_short",
        "hair_buzz", "",
    ];
    private static readonly string[] AnyHair =
    [
        "hair_bob", "hair_ponytail", "hair_curls", "hair_long", "hair_bun", "hair_braids", "hair_afro", "hair_puffs", "hair_waves",
        "hair_pixie", "hair_locs", "hair_short", "hair_bob", "hair_long",
    ];
    private static readonly string[] Hats = ["hat_beanie", "hat_cap", "hat_felt", "hat_beret", "hat_bucket", "hat_ears", "hat_beanie", "hat_cap"];
    private static readonly string[] Beards =
    [
        "beard_moustache", "beard_full", "beard_stubble", "beard_goatee", "beard_full", "beard_moustache", "beard_sideburns",
    ];
    private static readonly string[] Glasses = ["glasses_round", "glasses_square", "glasses_round", "glasses_cat", "glasses_sun"];
    private static readonly string[] Jewelry = ["jewelry_studs", "jewelry_stars", "jewelry_drops", "jewelry_pearls", "jewelry_beads"];
    private static readonly string[] Clothes =
    [
        "tee", "sweater", "hoodie", "shirt", "dungarees", "stripes", "dots", "tracksuit", "neckerchief", "kimono", "flowers", "blazer",
    ];
    private static readonly string[] Bodies = ["round", "long", "square", "heart"], Noses = ["round", "round", "button", "long", "wide", "freckles"],
        Mouths = ["smile", "smile", "wide", "small", "gap", "dimples"];
    private static readonly string[] Eyes = ["round", "round", "big", "bright", "merry", "almond", "sleepy", "starry"];
    private static readonly uint[] Colours =
    [
        0x4CB5FF, 0x3A6EA8, 0x5B4A9C, 0xB57BFF, 0xE86B9A, 0xFF6B5E, 0xD8473F, 0xFF8F3F, 0xFFC53D, 0x6E9B4B, 0x35D0A5, 0x2FA89C,
    ];

    /// <param name="isMasculine">Whether the face can have a beard. If not, it can have long lashes, a headscarf and jewellery instead.</param>
    public static Outfit Invent(string name, bool isMasculine)
    {
        var seed = 2166136261u; // FNV-1a, because the hash code of a string differs in each process
        foreach (var letter in name) seed = (seed ^ letter) * 16777619;
        // The hashes of short names differ in only a few bits. Skipping the first random numbers spreads the differences.
        for (var i = 0; i < 4; i++) Next(1);

        var complexion = Pick(Complexions);
        var isOld = Next(8) == 0;
        var isDyed = Next(12) == 0;
        var hasBeard = isMasculine && Next(2) == 0;
        var hair = PickHairColour();
        var clothesIndex = Next(Colours.Length);
        var clothesColour = Colours[clothesIndex];
        // Choose a hat colour that isn't too close to that of the clothes.
        var hatColour = Colours[(clothesIndex + 3 + Next(6)) % Colours.Length];
        var hasScarf = !isMasculine && Next(14) == 0;
        var eyes = !isMasculine && Next(2) == 0 ? "lashes" : Pick(Eyes);
        List<string> pieces = [$"body_{Pick(Bodies)}", $"eyes_{eyes}", $"nose_{Pick(Noses)}", $"mouth_{Pick(Mouths)}", $"clothes_{Pick(Clothes)}"];
        pieces.Add(Pick(isMasculine ? ShortHair : AnyHair));
        if (hasBeard) pieces.Add(Pick(Beards));
        if (hasScarf) pieces.Add("hat_scarf");
        else if (Next(5) == 0) pieces.Add(Pick(Hats));
        if (Next(5) == 0) pieces.Add(Pick(Glasses));
        if (!isMasculine && Next(3) == 0) pieces.Add(Pick(Jewelry));
        return new(pieces,
        [
            Trait("Skin", complexion.Skin), Trait("Hair", hair), Trait("Eyes", AvatarColours.EyesOf(name)), Trait("Clothes", clothesColour),
            Trait("Hats", hatColour), Trait("Glasses", Pick([0x342A45u, 0x5B4A9Cu, 0xD8473Fu, 0x8A5A3Cu])),
        ]);

        uint PickHairColour()
        {
            if (isOld) return 0xE4E2F0;
            // Beards are never dyed.
            if (isDyed && !hasBeard) return Pick([0xF07FB2u, 0xA873F0u, 0x2FA89Cu]);
            return Pick(complexion.Hair);
        }

        // Returns a random number below the given one. It uses the xorshift algorithm, so that all machines get the same numbers.
        int Next(int count)
        {
            seed ^= seed << 13;
            seed ^= seed >> 17;
            seed ^= seed << 5;
            return (int)(seed / 16 % (uint)count);
        }

        T Pick<T>(T[] options) => options[Next(options.Length)];

        static TraitValue Trait(string name, uint colour) => new() { Name = name, Color = Color.Hex(colour) };
    }
}
