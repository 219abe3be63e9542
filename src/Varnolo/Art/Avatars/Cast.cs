using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>A named character, with a head that is easy to recognise even at small sizes.</summary>
public sealed record Person(string Id, Outfit Outfit)
{
    /// <summary>The character's name, translated because its spelling depends on the language.</summary>
    public CombinedText Name => CombinedText.FromTable($"character.{Id.ToLowerInvariant()}");
}

/// <summary>All named characters of the game.</summary>
public static class Cast
{
    private const uint Pale = 0xF6D0B1, Rosy = 0xEDBD95, Tan = 0xD9A070, Brown = 0xA06843, Dark = 0x6B4330;
    private const uint Black = 0x241B2A, Umber = 0x3F281F, Chestnut = 0x7A351F, Ginger = 0xD86A2B, Red = 0xC9402F, Honey = 0xE8A43C, Blond = 0xF3CB74, Silver = 0xE4E2F0, Lilac = 0xB57BFF, Teal = 0x2FA89C;
    private const uint Sky = 0x4CB5FF, Navy = 0x3A6EA8, Plum = 0x5B4A9C, Rose = 0xE86B9A, Coral = 0xFF6B5E, Brick = 0xD8473F, Orange = 0xFF8F3F, Sun = 0xFFC53D, Moss = 0x6E9B4B, Mint = 0x35D0A5, Cream = 0xF3E3C6, Leather = 0x8A5A3C, Night = 0x342A45;

    /// <summary>The player, until they have created their own face.</summary>
    public static readonly Person You = Of("You", Pale, Black, "short", Mint, "sweater");

    /// <summary>The character who speaks for the game itself.</summary>
    public static readonly Person Host = Of("Host", Pale, Ginger, "bun", Teal, "shirt", 0, "nose_freckles eyes_lashes");

    /// <summary>The opponents at every tenth level. Each wears something that no other character has.</summary>
    public static readonly Person[] Bosses =
    [
        Of("Mira", Tan, Chestnut, "bob", Orange, "tee", 0, "eyes_lashes jewelry_flower"),
        Of("Otis", Brown, Umber, "short", Sky, "sailor", 0, "body_square beard_full"),
        Of("Suri", Brown, Black, "sticks", Coral, "kimono", 0, "body_heart glasses_round"),
        Of("Nilo", Dark, Black, "curls", Sun, "tracksuit", Coral, "hat_headband mouth_wide"),
        Of("Enna", Pale, Honey, "braids", Lilac, "sweater", 0, "eyes_big hat_wreath"),
        Of("Bram", Pale, Chestnut, "buzz", Navy, "neckerchief", Brick, "body_square hat_captain"),
        Of("Tove", Tan, Silver, "spikes", Plum, "blazer", 0, "body_long glasses_goggles mouth_gap"),
        Of("Juno", Brown, Ginger, "afro", Teal, "dots", 0, "eyes_lashes jewelry_hoops"),
        Of("Kofi", Dark, Black, "", Orange, "flowers", 0, "body_square nose_wide beard_handlebar"),
        Of("Lotte", Pale, Honey, "braids", Brick, "dungarees", Blond, "nose_freckles hat_straw mouth_dimples"),
        Of("Ravi", Tan, Lilac, "fan", Night, "tee", 0, "glasses_patch mouth_gap"),
        Of("Yara", Dark, Silver, "waves", Rose, "kimono", 0, "eyes_almond hat_diadem jewelry_drops"),
        Of("Ivo", Pale, Silver, "short", Moss, "shirt", 0, "nose_button beard_wizard glasses_round"),
        Of("Zola", Dark, Black, "", Coral, "tee", Sun, "eyes_lashes hat_sunscarf jewelry_beads"),
        Of("Piet", Pale, Umber, "short", Cream, "cables", Teal, "nose_button hat_beanie beard_moustache"),
        Of("Amara", Dark, Black, "locs", Mint, "captain", 0, "glasses_patch mouth_wide"),
        Of("Finn", Pale, Ginger, "mohawk", Navy, "rocker", 0, "nose_freckles mouth_wide"),
        Of("Sana", Tan, Black, "", Cream, "sweater", Plum, "hat_scarf glasses_chain"),
        Of("Gus", Brown, Umber, "short", Sun, "shirt", Leather, "body_square hat_cowboy beard_moustache"),
        Of("Hedda", Pale, Red, "mane", Night, "sweater", 0, "body_heart glasses_patch"),
    ];

    /// <summary>The opponents at all other levels.</summary>
    public static readonly Person[] Opponents =
    [
        Of("Ada", Pale, Chestnut, "ponytail", Teal, "tee", 0, "eyes_merry"),
        Of("Ben", Pale, Ginger, "short", Navy, "hoodie", 0, "nose_freckles"),
        Of("Cleo", Dark, Black, "afro", Rose, "tee", 0, "eyes_lashes"),
        Of("Dov", Tan, Umber, "quiff", Moss, "sweater", 0, "glasses_round nose_long"),
        Of("Elif", Tan, Black, "", Plum, "sweater", Rose, "hat_scarf eyes_lashes"),
        Of("Faro", Brown, Black, "buzz", Cream, "hoodie", Brick, "hat_beanie nose_wide"),
        Of("Gita", Brown, Black, "waves", Orange, "tee", 0, "eyes_lashes jewelry_studs"),
        Of("Hugo", Pale, Umber, "", Teal, "sweater", 0, "body_long glasses_round"),
        Of("Ines", Tan, Chestnut, "puffs", Sun, "dots", 0, "nose_freckles eyes_big"),
        Of("Jonah", Pale, Ginger, "short", Plum, "shirt", Night, "hat_top beard_full"),
        Of("Kaja", Pale, Blond, "bob", Brick, "stripes", 0, "eyes_big nose_button"),
        Of("Luca", Tan, Umber, "spikes", Mint, "tee", 0, "mouth_gap"),
        Of("Maeve", Pale, Ginger, "curls", Teal, "dungarees", 0, "nose_freckles eyes_lashes"),
        Of("Noor", Brown, Black, "bob", Cream, "sweater", Teal, "hat_bucket"),
        Of("Olek", Pale, Umber, "short", Moss, "shirt", Leather, "hat_felt nose_long"),
        Of("Pia", Rosy, Chestnut, "braids", Rose, "tee", 0, "glasses_round eyes_big"),
        Of("Quinn", Tan, Teal, "mohawk", Orange, "tee", 0, "eyes_merry"),
        Of("Rosa", Brown, Black, "locs", Brick, "dots", 0, "eyes_lashes jewelry_studs"),
        Of("Sven", Pale, Blond, "long", Navy, "sweater", 0, "body_square beard_moustache"),
        Of("Tala", Tan, Black, "topknot", Lilac, "tee", 0, "eyes_almond jewelry_studs"),
        Of("Uma", Brown, Silver, "bun", Plum, "kimono", 0, "glasses_round mouth_small"),
        Of("Vito", Tan, Silver, "short", Brick, "neckerchief", Navy, "body_square hat_beret beard_moustache"),
        Of("Wren", Dark, Black, "buzz", Sun, "tee", Moss, "hat_cap"),
        Of("Yuki", Pale, Black, "bob", Night, "hoodie", Lilac, "hat_ears glasses_round"),
    ];

    public static readonly Person[] All = [You, .. Bosses, .. Opponents];

    /// <summary>Additional opponents from level 201. Their faces are generated from their names, and every other one may have a beard.</summary>
    public static readonly Person[] Newcomers = [.. ((string[])
    [
        "Alva", "Aksel", "Anouk", "Alvaro", "Asta", "Anders", "Amelie", "Ansel", "Bea", "Baptiste", "Birte", "Benno", "Calla", "Cato", "Carys", "Corvin", "Coco", "Dario",
        "Dalila", "Drago", "Effie", "Duarte", "Eira", "Eamon", "Elva", "Einar", "Fanny", "Emeka", "Fenna", "Fabian", "Frida", "Fausto", "Gemma", "Gideon", "Hedy",
        "Hakan", "Ilka", "Halvar", "Ilva", "Hektor", "Indra", "Ibo", "Isolde", "Ignaz", "Jette", "Jaro", "Jolanda", "Joss", "Kiki", "Kaspar", "Kirsa", "Kolja", "Lale",
        "Lando", "Leni", "Lasse", "Lisbet", "Lenz", "Lou", "Magnus", "Maj", "Marius", "Marit", "Mats", "Merle", "Nemo", "Mirja", "Ode", "Nele", "Orin", "Nuria", "Oswin",
        "Odette", "Paco", "Oona", "Pelle", "Paloma", "Quito", "Pina", "Rafe", "Ronja", "Rasmus", "Sanja", "Sandor", "Sidra", "Soren", "Stina", "Tariku", "Tessa", "Tarek",
        "Tuva", "Till", "Vanja", "Ulf", "Zelda", "Valdo",
    ]).Select(static (name, index) => new Person(name, GeneratedFaces.Invent(name, suitsBeard: index % 2 == 1)))];

    private static readonly Dictionary<string, Person> ByName = All.Concat(Newcomers).ToDictionary(static person => person.Id);

    public static Person? Find(string? id) => id == null ? null : ByName.GetValueOrDefault(id);

    /// <summary>Returns a character's translated name. The names of players and bots aren't translated.</summary>
    public static CombinedText NameOf(string? id) =>
        string.IsNullOrEmpty(id) ? Phrases.CharacterSomebody : Find(id)?.Name ?? CombinedText.Untranslated(id);

    /// <summary>Returns a name as it appears above a match and on its banners.</summary>
    /// <param name="isPerson">Whether it's a real player, whose name is shown exactly as they wrote it.</param>
    public static CombinedText GetDisplayName(string? name, bool isPerson) => isPerson ? CombinedText.Untranslated(name) : NameOf(name).ToUpper();

    /// <param name="hat">The colour of the hat, or 0 for that of the clothes.</param>
    /// <param name="extraPieces">Additional pieces, which replace the default ones for the face.</param>
    private static Person Of(string id, uint skin, uint hairColour, string hair, uint clothesColour, string clothes, uint hat = 0, string extraPieces = "")
    {
        var pieces = new Dictionary<string, string>();
        string[] allPieces =
        [
            "body_round", "eyes_round", "nose_round", "mouth_smile", $"clothes_{clothes}", hair == "" ? "" : $"hair_{hair}", .. extraPieces.Split(' '),
        ];
        // A later piece replaces an earlier one of the same kind.
        foreach (var piece in allPieces.Where(static piece => piece != "")) pieces[piece[..piece.IndexOf('_')]] = piece;
        var glassesColour = id is "Tove" or "Ivo" ? Leather : Plum;
        return new(id, new Outfit(pieces.Values,
        [
            Trait("Skin", skin), Trait("Hair", hairColour), Trait("Eyes", AvatarColours.EyesOf(id)), Trait("Clothes", clothesColour),
            Trait("Hats", hat == 0 ? clothesColour : hat), Trait("Glasses", glassesColour),
        ]));

        static TraitValue Trait(string name, uint colour) => new() { Name = name, Color = Color.Hex(colour) };
    }
}
