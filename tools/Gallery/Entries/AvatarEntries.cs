/*
 * Builds the gallery's scenes of characters, their pieces and their expressions. Most scenes pass
 * an array, a way to paint one item and optionally a way to name it to a common grid, which works
 * out the spacing from the number of columns and items. Expressions need live avatars instead of
 * finished portraits, so they have a layout of their own. The list of entries itself is made when
 * the class is initialised, including one entry for each kind of piece that has drawings, while
 * painting waits until a scene is enumerated.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;

namespace Gallery;

static class AvatarEntries
{
    /// <summary>Parts of invented names, which define the players' faces. Changing the bots' names doesn't affect them.</summary>
    private static readonly string[] Syllables = ["An", "Bor", "Cel", "Dar", "Ev", "Fil", "Gor", "Hel", "Im", "Jor", "Kel", "Lor"],
        Endings = ["a", "in", "o", "el", "ya", "us", "ie", "an", "e"];

    /// <summary>
    /// Strangers combine 12 syllables with 9 endings. These pairs repeat after 36 numbers, so the
    /// suffix changes there: 0 gives Ana, 36 gives Anan and 72 gives Anara. The three pages of hats
    /// cover hats 0 to 17, so more hats need more pages. The large bosses need at least 15 bosses,
    /// as the range would throw otherwise.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("people", "all characters that have names", static () => Crowd(
            Cast.All, 6, static person => StaticAvatars.Portrait(person.Outfit, person == Cast.You ? Palette.Player : Palette.Opponent),
            static person => person.Id)),
        new("people-large", "bosses at twice their usual size", static () => Crowd(
            Cast.Bosses[..15], 3, static person => StaticAvatars.Portrait(person.Outfit, Palette.Opponent), static person => person.Id)),
        new("shadows", "all characters as black silhouettes, 64 pixels wide", static () => Crowd(
            Cast.All, 8, static person => Silhouette(person.Outfit), static person => person.Id, 64)),
        new("bosses", "the bosses, who guard a chest", static () => Crowd(
            Cast.Bosses, 4, static person => StaticAvatars.Boss(person.Outfit), static person => person.Id, 190)),
        new("newcomers", "the opponents from level 201 on", static () => Crowd(
            Cast.Newcomers, 8, static person => StaticAvatars.Portrait(person.Outfit, Palette.Opponent), static person => person.Id)),
        new("expressions", "each expression at five moments", ShowExpressions),
        new("strangers", "a hundred players with invented names", static () => Crowd(
            [.. Enumerable.Range(0, 100).Select(static i => Syllables[i % 12] + Endings[i % 9] + (i < 36 ? "" : i < 72 ? "n" : "ra"))], 10,
            static name => StaticAvatars.Portrait(GeneratedFaces.Invent(name, isMasculine: name.Length % 2 == 0), Palette.Opponent), null)),
        .. AvatarSpaces.Order.GetIndexSpaces().Where(static space => AvatarPieces.Drawings.Any(piece => piece.Space == space))
            .Select(static space => new Entry(
                $"pieces-{space.ToLowerInvariant().Replace(' ', '-')}", $"all avatar pieces of the kind {space} on the same head", () => Pieces(space))),
        .. Enumerable.Range(0, 3).Select(static page => new Entry($"hats-{page + 1}", "every hat on every hairstyle", () => Hats(page * 6, 6))),
    ];

    /// <summary>Returns a plain head that wears the given pieces.</summary>
    internal static Outfit Wearing(params string[] pieces)
    {
        // Defaults that complete a face. Each is used only if the caller brings no piece of the
        // same kind.
        string[] face = ["body_round", "eyes_round", "nose_round", "mouth_smile", "clothes_tee"];
        // The kind of a piece is the part of its id before the first underscore. An id without an
        // underscore makes the range invalid and throws.
        var spaces = pieces.Select(static piece => piece[..piece.IndexOf('_')]).ToHashSet();
        // A given piece that starts with mouth_, for example, displaces mouth_smile and leaves the
        // other four defaults. Two given pieces of the same kind are both kept. The traits are
        // borrowed from Ada, who therefore has to stay in the cast.
        return new([.. face.Where(piece => !spaces.Contains(piece[..piece.IndexOf('_')])), .. pieces], Cast.Find("Ada")!.Outfit.Traits);
    }

    private static IEnumerable<Stagenode> Pieces(string space) =>
        Crowd([.. AvatarPieces.Drawings.Where(piece => piece.Space == space)], 4, static piece => StaticAvatars.Tile(piece.Id), static piece => piece.Id);

    /// <summary>
    /// Shows one page of hats, with a row for each hairstyle and a column for each hat. Rows match
    /// hairstyles only if the page has exactly as many hats as columns. With fewer, the next
    /// hairstyle would begin in the same row.
    /// </summary>
    private static IEnumerable<Stagenode> Hats(int first, int count)
    {
        var hats = AvatarPieces.Drawings.Where(static piece => piece.Space == AvatarSpaces.Hats).Skip(first).Take(count);
        var hair = AvatarPieces.Drawings.Where(static piece => piece.Space == AvatarSpaces.Hair);
        // Hairstyles form the outer loop, so the hats of one hairstyle follow each other and fill
        // a row.
        return Crowd(
            [.. from style in hair from hat in hats select (style.Id, Hat: hat.Id)], count,
            static pair => StaticAvatars.Portrait(Wearing(pair.Id, pair.Hat), Palette.Player), null, 88);
    }

    /// <summary>
    /// Lays out items from left to right and top to bottom. A size of 0 stands for as large as the
    /// column allows, and a null name leaves out the labels and the space for them.
    /// </summary>
    private static IEnumerable<Stagenode> Crowd<T>(T[] items, int columns, Func<T, Sprite> paint, Func<T, string>? name, float size = 0)
    {
        yield return ArtEntries.Backdrop();
        var columnWidth = 1040f / columns;
        if (size == 0) size = columnWidth - 18;
        // Rows are counted by rounding up, and share a height of 1880 unless that would pull them
        // apart. A hundred strangers in 10 columns could have 188 each, but get 104 + 4 = 108.
        // Without items the float division gives infinity, the other limit applies, and only the
        // backdrop is shown.
        var rowHeight = Math.Min(1880f / ((items.Length + columns - 1) / columns), columnWidth + (name == null ? 4 : 60));
        for (var i = 0; i < items.Length; i++)
        {
            // The half moves from the edge of a column to its middle. Four columns of 260 have
            // theirs at -390, -130, 130 and 390.
            var x = -520 + columnWidth * (i % columns + .5f);
            // Half the size is subtracted so that the upper edge of the first row stays at 930,
            // whatever the size of the pictures.
            var y = 930 - rowHeight * (i / columns) - size / 2;
            yield return new("Person", Rect.Around(x, y, size, size)) { new Picture(paint(items[i])) };
            // The label is 36 high and centred 18 below the picture, so its upper edge touches the
            // picture's lower edge.
            if (name != null)
                yield return new("Name", Rect.Around(x, y - size / 2 - 18, columnWidth, 36))
                {
                    new Label(CombinedText.Untranslated(name(items[i])), BoardTypography.Body with { Size = 24 }) { Fit = TextFit.Shrink },
                };
        }
    }

    // Show each face at a different moment, from the beginning of the expression to just before its end.
    private static IEnumerable<Stagenode> ShowExpressions()
    {
        yield return ArtEntries.Backdrop();
        var rowHeight = 1860f / Expressions.Types.Length;
        foreach (var (row, type) in Expressions.Types.Index())
        {
            // Each listed type must have an expression, since a missing one isn't handled here.
            var expression = Expressions.All.GetExpression(type)!;
            // Takes every other boss and starts again at the end of the cast, so that rows show
            // different faces.
            var person = Cast.Bosses[row * 2 % Cast.Bosses.Length];
            var y = 820 - row * rowHeight;
            for (var i = 0; i < 5; i++)
            {
                // Each moment needs its own avatar, because all five are on show at once in
                // different poses.
                var avatar = AvatarRig.Dress(person.Outfit);
                var player = new ClipPlayer();
                avatar.Node.Add(player);
                player.Pose(expression.AnimationClip);
                // The five moments are about .09, .27, .45, .64 and .82 of the clip. Dividing by
                // 5.5 instead of 5 makes them slightly earlier, and none falls on the very start
                // or end.
                player.NormalizedTime = (i + .5f) / 5.5f;
                // Pieces that belong only to the expression are added to the avatar's node and set
                // to the same expression.
                foreach (var piece in expression.ExpressionComponents)
                    AvatarPiece.Instantiate(piece, avatar.Node, keepWorldPlace: false).ShowExpression(expression);
                // The avatar has gained pieces since it was dressed, so its draw list is
                // invalidated before the final pose.
                avatar.DrawList.Invalidate();
                avatar.Pose();
                // The window is twice as high as the round tile and shares its lower edge. The
                // mask's corners thus cut the figure to the circle below, while hair and hats may
                // stick out above. The figure is moved down by 78 to make up for the window's
                // shift upwards.
                yield return new("Moment", Rect.Around(-320 + i * 192, y, 156, 156))
                {
                    new Picture(StaticAvatars.Empty(Palette.Opponent)),
                    new Stagenode("Window", Rect.Around(0, 78, 156, 312))
                    {
                        new Mask { Corner = 78 },
                        new Stagenode("Figure", Rect.Around(0, -78, 156, 156)) { new AvatarFigure { Avatar = avatar, Scale = StaticAvatars.Scale } },
                    },
                };
            }
            yield return new("Type", Rect.Around(-470, y, 130, 60))
            {
                new Label(CombinedText.Untranslated(type), BoardTypography.Body with { Size = 22 }) { Fit = TextFit.Wrap },
            };
        }
    }

    /// <summary>
    /// Paints the bust into a layer and recolours that layer as a whole. SrcIn keeps the layer's
    /// opacity and replaces its colours with black, so soft edges stay soft.
    /// </summary>
    private static Sprite Silhouette(Outfit outfit) => new((canvas, area) =>
    {
        using var filter = SKColorFilter.CreateBlendMode(SKColors.Black, SKBlendMode.SrcIn);
        using var paint = new SKPaint { ColorFilter = filter };
        canvas.SaveLayer(paint);
        StaticAvatars.Bust(outfit).PaintOn(canvas, area);
        // Only here is the layer drawn with the filter, so the paint and filter must live until
        // then.
        canvas.Restore();
    }) { Bleed = 30 };
}
