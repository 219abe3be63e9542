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
    private const uint Black = 0x241B2A, Umber = 0x3F281F, Chestnut = 0x7A351F, Ginger = 0xD86A2B, Red = 0xC9402F, Honey = 0xE8A43C, Blond = 0xF3CB74,
        Silver = 0xE4E2F0, Lilac = 0xB57BFF, Teal = 0x2FA89C;
    private const uint Sky = 0x4CB5FF, Navy = 0x3A6EA8, Plum = 0x5B4A9C, Rose = 0xE86B9A, Coral = 0xFF6B5E, Brick = 0xD8473F,
        Orange = 0xFF8F3F, Sun = 0xFFC53D, Moss = 0x6E9B4B, Mint = 0x35D0A5, Cream = 0xF3E3C6, Leather = 0x8A5A3C, Night = 0x342A45;

    /// <summary>The player, until they have created their own face.</summary>
    public static readonly Person You = Of("You", Pale, Black, "short", Mint, "sweater");

    /// <summary>The character who speaks for the game itself.</summary>
    public static readonly Person Host = Of("Host", Pale, Ginger, "bun", Teal, "shirt", "nose_freckles eyes_lashes");

    /// <summary>The opponents at every tenth level. Each wears something that no other character has.</summary>
    public static readonly Person[] Bosses =
    [
        Of("Mira", Tan, Chestnut, "bob", Orange, "tee", "eyes_lashes jewelry_flower"),
        Of("Otis", Brown, Umber, "short", Sky, "sailor", "body_square beard_full"),
        Of("Suri", Brown, Black, "sticks", Coral, "kimono", "body_heart glasses_round"),
        Of("Nilo", Dark, Black, "curls", Sun, "tracksuit", "hat_headband mouth_wide", hatColour: Coral),
        Of("Enna", Pale, Honey, "braids", Lilac, "sweater", "eyes_big hat_wreath"),
        Of("Bram", Pale, Chestnut, "buzz", Navy, "neckerchief", "body_square hat_captain", hatColour: Brick),
        Of("Tove", Tan, Silver, "spikes", Plum, "blazer", "body_long glasses_goggles mouth_gap", glassesColour: Leather),
        Of("Juno", Brown, Ginger, "afro", Teal, "dots", "eyes_lashes jewelry_hoops"),
        Of("Kofi", Dark, Black, "", Orange, "flowers", "body_square nose_wide beard_handlebar"),
        Of("Lotte", Pale, Honey, "braids", Brick, "dungarees", "nose_freckles hat_straw mouth_dimples", hatColour: Blond),
        Of("Ravi", Tan, Lilac, "fan", Night, "tee", "glasses_patch mouth_gap"),
        Of("Yara", Dark, Silver, "waves", Rose, "kimono", "eyes_almond hat_diadem jewelry_drops"),
        Of("Ivo", Pale, Silver, "short", Moss, "shirt", "nose_button beard_wizard glasses_round", glassesColour: Leather),
        Of("Zola", Dark, Black, "", Coral, "tee", "eyes_lashes hat_sunscarf jewelry_beads", hatColour: Sun),
        Of("Piet", Pale, Umber, "short", Cream, "cables", "nose_button hat_beanie beard_moustache", hatColour: Teal),
        Of("Amara", Dark, Black, "locs", Mint, "captain", "glasses_patch mouth_wide"),
        Of("Finn", Pale, Ginger, "mohawk", Navy, "rocker", "nose_freckles mouth_wide"),
        Of("Sana", Tan, Black, "", Cream, "sweater", "hat_scarf glasses_chain", hatColour: Plum),
        Of("Gus", Brown, Umber, "short", Sun, "shirt", "body_square hat_cowboy beard_moustache", hatColour: Leather),
        Of("Hedda", Pale, Red, "mane", Night, "sweater", "body_heart glasses_patch"),
    ];

    /// <summary>The opponents at all other levels.</summary>
    public static readonly Person[] Opponents =
    [
        Of("Ada", Pale, Chestnut, "ponytail", Teal, "tee", "eyes_merry"),
        Of("Ben", Pale, Ginger, "short", Navy, "hoodie", "nose_freckles"),
        Of("Cleo", Dark, Black, "afro", Rose, "tee", "eyes_lashes"),
        Of("Dov", Tan, Umber, "quiff", Moss, "sweater", "glasses_round nose_long"),
        Of("Elif", Tan, Black, "", Plum, "sweater", "hat_scarf eyes_lashes", hatColour: Rose),
        Of("Faro", Brown, Black, "buzz", Cream, "hoodie", "hat_beanie nose_wide", hatColour: Brick),
        Of("Gita", Brown, Black, "waves", Orange, "tee", "eyes_lashes jewelry_studs"),
        Of("Hugo", Pale, Umber, "", Teal, "sweater", "body_long glasses_round"),
        Of("Ines", Tan, Chestnut, "puffs", Sun, "dots", "nose_freckles eyes_big"),
        Of("Jonah", Pale, Ginger, "short", Plum, "shirt", "hat_top beard_full", hatColour: Night),
        Of("Kaja", Pale, Blond, "bob", Brick, "stripes", "eyes_big nose_button"),
        Of("Luca", Tan, Umber, "spikes", Mint, "tee", "mouth_gap"),
        Of("Maeve", Pale, Ginger, "curls", Teal, "dungarees", "nose_freckles eyes_lashes"),
        Of("Noor", Brown, Black, "bob", Cream, "sweater", "hat_bucket", hatColour: Teal),
        Of("Olek", Pale, Umber, "short", Moss, "shirt", "hat_felt nose_long", hatColour: Leather),
        Of("Pia", Rosy, Chestnut, "braids", Rose, "tee", "glasses_round eyes_big"),
        Of("Quinn", Tan, Teal, "mohawk", Orange, "tee", "eyes_merry"),
        Of("Rosa", Brown, Black, "locs", Brick, "dots", "eyes_lashes jewelry_studs"),
        Of("Sven", Pale, Blond, "long", Navy, "sweater", "body_square beard_moustache"),
        Of("Tala", Tan, Black, "topknot", Lilac, "tee", "eyes_almond jewelry_studs"),
        Of("Uma", Brown, Silver, "bun", Plum, "kimono", "glasses_round mouth_small"),
        Of("Vito", Tan, Silver, "short", Brick, "neckerchief", "body_square hat_beret beard_moustache", hatColour: Navy),
        Of("Wren", Dark, Black, "buzz", Sun, "tee", "hat_cap", hatColour: Moss),
        Of("Yuki", Pale, Black, "bob", Night, "hoodie", "hat_ears glasses_round", hatColour: Lilac),
    ];

    public static readonly Person[] All = [You, .. Bosses, .. Opponents];

    // Each pair has a feminine and a masculine name, so that their faces alternate on the map.
    private static readonly (string Feminine, string Masculine)[] NewcomerNames =
    [
        ("Alva", "Aksel"), ("Anouk", "Alvaro"), ("Asta", "Anders"), ("Amelie", "Ansel"), ("Bea", "Baptiste"), ("Birte", "Benno"), ("Calla", "Cato"),
        ("Carys", "Corvin"), ("Coco", "Dario"), ("Dalila", "Drago"), ("Effie", "Duarte"), ("Eira", "Eamon"), ("Elva", "Einar"), ("Fanny", "Emeka"),
        ("Fenna", "Fabian"), ("Frida", "Fausto"), ("Gemma", "Gideon"), ("Hedy", "Hakan"), ("Ilka", "Halvar"), ("Ilva", "Hektor"), ("Indra", "Ibo"),
        ("Isolde", "Ignaz"), ("Jette", "Jaro"), ("Jolanda", "Joss"), ("Kiki", "Kaspar"), ("Kirsa", "Kolja"), ("Lale", "Lando"), ("Leni", "Lasse"),
        ("Lisbet", "Lenz"), ("Lou", "Magnus"), ("Maj", "Marius"), ("Marit", "Mats"), ("Merle", "Nemo"), ("Mirja", "Ode"), ("Nele", "Orin"),
        ("Nuria", "Oswin"), ("Odette", "Paco"), ("Oona", "Pelle"), ("Paloma", "Quito"), ("Pina", "Rafe"), ("Ronja", "Rasmus"), ("Sanja", "Sandor"),
        ("Sidra", "Soren"), ("Stina", "Tariku"), ("Tessa", "Tarek"), ("Tuva", "Till"), ("Vanja", "Ulf"), ("Zelda", "Valdo"),
    ];

    /// <summary>Additional opponents from level 201. Their faces are generated from their names.</summary>
    public static readonly Person[] Newcomers =
    [
        .. NewcomerNames.SelectMany(static pair => (Person[])
        [
            new(pair.Feminine, GeneratedFaces.Invent(pair.Feminine, isMasculine: false)),
            new(pair.Masculine, GeneratedFaces.Invent(pair.Masculine, isMasculine: true)),
        ]),
    ];

    private static readonly Dictionary<string, Person> ByName = All.Concat(Newcomers).ToDictionary(static person => person.Id);

    /// <summary>Returns the player or the opponent with this id, or null. Doesn't find the host, who never plays.</summary>
    public static Person? Find(string? id) => id == null ? null : ByName.GetValueOrDefault(id);

    /// <summary>Returns a character's translated name. The names of players and bots aren't translated.</summary>
    public static CombinedText NameOf(string? id) =>
        string.IsNullOrEmpty(id) ? Phrases.CharacterSomebody : Find(id)?.Name ?? CombinedText.Untranslated(id);

    /// <summary>Returns a name as it appears above a match and on its banners.</summary>
    /// <param name="isPerson">Whether it's a real player, whose name is shown exactly as they wrote it.</param>
    public static CombinedText GetDisplayName(string? name, bool isPerson) => isPerson ? CombinedText.Untranslated(name) : NameOf(name).ToUpper();

    /// <param name="extraPieces">Ids of additional pieces, separated by blanks. They replace the default ones for the face.</param>
    /// <param name="hatColour">The colour of the hat, or 0 for that of the clothes.</param>
    private static Person Of(
        string id, uint skin, uint hairColour, string hair, uint clothesColour, string clothes, string extraPieces = "", uint hatColour = 0,
        uint glassesColour = Plum)
    {
        string[] allPieces =
        [
            "body_round", "eyes_round", "nose_round", "mouth_smile", $"clothes_{clothes}", hair == "" ? "" : $"hair_{hair}", .. extraPieces.Split(' '),
        ];
        // A later piece replaces an earlier one of the same kind, which is the part of the id before the underscore.
        var pieceByKind = new Dictionary<string, string>();
        foreach (var piece in allPieces.Where(static piece => piece != "")) pieceByKind[piece[..piece.IndexOf('_')]] = piece;
        return new(id, new Outfit(pieceByKind.Values,
        [
            Trait("Skin", skin), Trait("Hair", hairColour), Trait("Eyes", AvatarColours.EyesOf(id)), Trait("Clothes", clothesColour),
            Trait("Hats", hatColour == 0 ? clothesColour : hatColour), Trait("Glasses", glassesColour),
        ]));

        static TraitValue Trait(string name, uint colour) => new() { Name = name, Color = Color.Hex(colour) };
    }
}
