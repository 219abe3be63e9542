/*
 * Shows how text is drawn: styles, scripts, paragraphs, fitting and text fields, with one iterator
 * method for each gallery entry. The methods place their nodes around the middle of the screen,
 * where a larger y is further up, and compute positions from the index of a sample, so a longer
 * sample table runs further down. Apart from the placeholder hint, the texts are wrapped as
 * untranslated and look the same in any game language. Box and Field build the framed samples that
 * Fitting and Typing repeat.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Art;

namespace Gallery;

static class TextEntries
{
    private static readonly (string Language, string Text)[] Languages =
    [
        ("Arabic", "مرحبًا بك! لديك 12 حجرًا في المخزن."),
        ("Hebrew", "ברוך הבא! יש לך 12 אבנים במחסן."),
        ("Hindi", "स्वागत है! आपके भंडार में 12 पत्थर हैं।"),
        ("Thai", "ยินดีต้อนรับ! คุณมีหิน 12 ก้อนในคลัง"),
        ("Chinese", "欢迎！您的仓库里有 12 颗石子。"),
        ("Greek", "Καλώς ήρθες! Έχεις 12 πέτρες στην αποθήκη."),
        ("Vietnamese", "Chào mừng! Bạn có 12 viên đá trong kho."),
        ("Mixed", "Level 7: שלום <color=#FFC53D>Mira</color> 18 : 23 <size=150%>!</size>"),
    ];

    /// <summary>
    /// The entries hold only delegates to the methods below. Static fields are initialized from top
    /// to bottom, so Stories and Plain are still null at this point; that does no harm because the
    /// methods run later, when an entry is shown.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("type", "every text style", Styles),
        new("languages", "texts in other scripts and reading directions", Scripts),
        new("paragraphs", "long texts in narrow panels, and headlines in other scripts", Paragraphs),
        new("fitting", "labels that wrap, shrink, end in dots and align to every side", Fitting),
        new("typing", "text fields: empty, filled, with a selection", Typing),
    ];

    private static IEnumerable<Stagenode> Styles()
    {
        yield return ArtEntries.Backdrop();
        (string Name, TextStyle Style)[] styles =
        [
            ("Victory!", BoardTypography.Headline), ("Level 24", BoardTypography.Title), ("PLAY", BoardTypography.Button), ("1,250", BoardTypography.Number),
            ("MIRA", BoardTypography.Name), ("6", BoardTypography.Counter), ("Sow a pit and fill your store.", BoardTypography.Body), ("Small print, still easy to read", BoardTypography.Small),
        ];
        // Eight styles, 170 apart, run from y = 640 down to 640 - 7 * 170 = -550. The name of a
        // sample is also the text that it shows.
        for (var i = 0; i < styles.Length; i++)
            yield return new Stagenode(styles[i].Name, Rect.Around(0, 640 - i * 170, 900, 150))
            {
                new Label(CombinedText.Untranslated(styles[i].Name), styles[i].Style),
            };
    }

    private static IEnumerable<Stagenode> Scripts()
    {
        yield return ArtEntries.Backdrop();
        // Panel, name and text are three sibling nodes that share a row step of 225, so the three
        // offsets have to move together. Relative to the middle of the panel, the name sits 60
        // higher and the text 15 lower. The eighth row ends up at 800 - 7 * 225 = -775.
        for (var i = 0; i < Languages.Length; i++)
        {
            yield return new Stagenode("Panel", Rect.Around(0, 800 - i * 225, 980, 190)) { new Picture(SlabArt.Socket) };
            yield return new Stagenode("Name", Rect.Around(0, 860 - i * 225, 900, 50))
            {
                new Label(CombinedText.Untranslated(Languages[i].Language), BoardTypography.Small) { Align = TextAlign.Left },
            };
            yield return new Stagenode("Text", Rect.Around(0, 785 - i * 225, 900, 120))
            {
                new Label(CombinedText.Untranslated(Languages[i].Text), BoardTypography.Body) { Fit = TextFit.Wrap },
            };
        }
    }

    /// <summary>
    /// The samples mix what tends to break line layout: right-to-left text with Latin names and
    /// numbers inside, scripts without spaces between words, stacked accents, and markup within a
    /// sentence.
    /// </summary>
    private static readonly (string Headline, string Text)[] Stories =
    [
        ("فوز!", "لقد جمعت 1,250 حجرًا في هذه الجولة (50% أكثر من Mira). اضغط على «التالي» للمتابعة."),
        ("ניצחון!", "אספת 1,250 אבנים בסיבוב הזה (50% יותר מ-Mira). הקישו על „הבא” כדי להמשיך."),
        ("जीत!", "आपने इस दौर में 1,250 पत्थर जमा किए। आगे बढ़ने के लिए नीचे का बटन दबाएँ।"),
        ("ชนะแล้ว!", "คุณเก็บหินได้ทั้งหมดในรอบนี้และได้รับรางวัลพิเศษ แตะปุ่มด้านล่างเพื่อเล่นต่อไป"),
        ("胜利！", "您在本轮中收集了 1,250 颗石子，比对手多出一半。点击下面的按钮继续前进。"),
        ("ΝΙΚΗ!", "Μάζεψες 1.250 πέτρες σε αυτόν τον γύρο. Πάτησε το κουμπί για να συνεχίσεις."),
        ("THẮNG RỒI!", "Bạn đã gom được 1.250 viên đá trong vòng này. Nhấn nút bên dưới để tiếp tục."),
        ("VICTORY!", "You gathered <color=#FFC53D>1,250 stones</color> in this round. <b>Tap the button</b> below to go on."),
    ];

    private static IEnumerable<Stagenode> Paragraphs()
    {
        yield return ArtEntries.Backdrop();
        // Even indexes go left and odd ones right, and the integer division starts a new row after
        // two. Index 5 gives x = 255 and y = 690 - 2 * 460 = -230. Panels of 480 by 430 leave a
        // gap of 30 in both directions.
        for (var i = 0; i < Stories.Length; i++)
            yield return new Stagenode("Panel", Rect.Around(i % 2 == 0 ? -255 : 255, 690 - i / 2 * 460, 480, 430))
            {
                new Picture(SlabArt.Socket),
                new Stagenode("Headline", Rect.Around(0, 135, 430, 120))
                {
                    new Label(CombinedText.Untranslated(Stories[i].Headline), BoardTypography.Title) { Fit = TextFit.Shrink },
                },
                new Stagenode("Text", Rect.Around(0, -60, 400, 250))
                {
                    new Label(CombinedText.Untranslated(Stories[i].Text), BoardTypography.Body) { Fit = TextFit.WrapAndShrink },
                },
            };
    }

    private static IEnumerable<Stagenode> Fitting()
    {
        const string text = "Sow a pit and fill your store";
        yield return ArtEntries.Backdrop();
        // The numeric value of the alignment picks its cell in a grid of three columns: value 4
        // gives x = -350 + 1 * 350 = 0 and y = 750 - 1 * 170 = 580. Inserting or renumbering
        // values of TextAlign therefore moves the boxes.
        foreach (var align in Enum.GetValues<TextAlign>())
            yield return Box(
                align.ToString(), -350 + (int)align % 3 * 350, 750 - (int)align / 3 * 170, 320, 140,
                new(CombinedText.Untranslated(align.ToString()), BoardTypography.Body) { Align = align });

        (string Name, Label Label)[] fits =
        [
            ("Shrink", new(CombinedText.Untranslated(text), BoardTypography.Name) { Fit = TextFit.Shrink }),
            ("Shrink, with dots", new(CombinedText.Untranslated($"{text} before Mira does"), BoardTypography.Name) { Fit = TextFit.Shrink }),
            ("Wrap", new(CombinedText.Untranslated(text), BoardTypography.Name) { Fit = TextFit.Wrap }),
            ("Wrap, one line", new(CombinedText.Untranslated(text), BoardTypography.Name) { Fit = TextFit.Wrap, MaxLines = 1 }),
            ("WrapAndShrink", new(CombinedText.Untranslated($"{text}, but leave some stones for the next turn"), BoardTypography.Name) { Fit = TextFit.WrapAndShrink }),
            ("Left", new(CombinedText.Untranslated(text), BoardTypography.Body) { Fit = TextFit.Wrap, Align = TextAlign.Left }),
            ("Tags as typed", new(CombinedText.Untranslated("<b>Mira</b>"), BoardTypography.Name) { ReadsTags = false }),
            ("Unknown tags", new(CombinedText.Untranslated("2 < 3 <i>and</i> <size=60%>small</size>"), BoardTypography.Body)),
        ];
        // Two columns, with a row step of 230 that leaves room for the caption above a box of
        // height 150. Index 5 lands at x = 260, y = 180 - 2 * 230 = -280.
        for (var i = 0; i < fits.Length; i++)
            yield return Box(fits[i].Name, i % 2 == 0 ? -260 : 260, 180 - i / 2 * 230, 440, 150, fits[i].Label);
    }

    /// <summary>
    /// The caption is placed relative to the middle of the box and lies outside it: at height 150
    /// its middle is at 75 + 20 = 95, so its lower edge at 80 clears the top edge by 5.
    /// </summary>
    private static Stagenode Box(string name, float x, float y, float width, float height, Label label) => new(name, Rect.Around(x, y, width, height))
    {
        new Picture(SlabArt.Socket),
        label,
        new Stagenode("Name", Rect.Around(0, height / 2 + 20, width, 30)) { new Label(CombinedText.Untranslated(name), BoardTypography.Small with { Size = 24 }) },
    };

    private static IEnumerable<Stagenode> Typing()
    {
        yield return ArtEntries.Backdrop();
        yield return Field(300, "");
        yield return Field(100, "Mira");
        var selected = Field(-100, "שלום Mira 🙂");
        // The selection can't be made here, since the field isn't on a stage yet. The added
        // stagelet makes it once it starts.
        selected.Add(new SelectsAll());
        yield return selected;
    }

    private static Stagenode Field(float y, string text)
    {
        // These parts are used twice: the TextField gets references to them, and the same objects
        // are added as children of the field below. A part that is only handed over would never
        // appear, and a copy would not follow the typing. The selection is listed before the text
        // and the caret after it, so that the letters stay readable on top of the highlight.
        var label = new Label { Style = BoardTypography.Name, Align = TextAlign.Left, Fit = TextFit.Shrink };
        var caret = new Stagenode("Caret", Rect.Around(0, 0, 5, 56)) { new Picture(SlabArt.Slab(ColorScheme.Sun, 2, 0)) };
        var selection = new Stagenode("Selection", Rect.Around(0, 0, 0, 64)) { new Picture(Plain) { Color = (Color)Palette.Player with { A = .45f } } };
        var placeholder = new Stagenode("Placeholder", Rect.Around(0, 0, 620, 80))
        {
            new Label(Phrases.NameHint, BoardTypography.Body) { Align = TextAlign.Left, Color = new(1, 1, 1, .5f) },
        };
        return new("Field", Rect.Around(0, y, 700, 120))
        {
            new Picture(SlabArt.Socket),
            new TextField { Label = label, Caret = caret, Selection = selection, Placeholder = placeholder, MaxLength = 20, Text = text },
            placeholder,
            selection,
            new Stagenode("Text", Rect.Around(0, 0, 620, 80)) { label },
            caret,
        };
    }

    /// <summary>
    /// Plain white, so that the colour set on the picture alone decides the tint.
    /// </summary>
    private static readonly Sprite Plain = new(static (canvas, area) => canvas.DrawColor(SKColors.White));

    /// <summary>
    /// Has to sit on the same node as the TextField, because it looks there for it.
    /// </summary>
    private sealed class SelectsAll : Stagelet
    {
        protected override void Start()
        {
            var field = Node.Get<TextField>()!;
            // Focus comes first, so that the field is the active one when it receives the key.
            // Control and A then go directly to its key handler, as if a player had selected
            // everything.
            Stage.Input.Focus = field;
            field.OnKey(Key.A, KeyModifiers.Control);
        }
    }
}
