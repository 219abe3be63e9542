using Stagix;
using Varnolo.Art;
using Type = Varnolo.Art.Type;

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

    public static readonly Entry[] All =
    [
        new("type", "every style of type", Styles),
        new("languages", "other scripts, shaped and in their own order", Scripts),
    ];

    private static IEnumerable<Stagenode> Styles()
    {
        yield return ArtEntries.Backdrop();
        (string Name, TextStyle Style)[] styles =
        [
            ("Victory!", Type.Headline), ("Level 24", Type.Title), ("PLAY", Type.Button), ("1,250", Type.Number),
            ("MIRA", Type.Name), ("6", Type.Counter), ("Sow a pit and fill your store.", Type.Body), ("Small print, still easy to read", Type.Small),
        ];
        for (var i = 0; i < styles.Length; i++)
            yield return new Stagenode(styles[i].Name, Rect.Around(0, 640 - i * 170, 900, 150)) { new Label(styles[i].Name, styles[i].Style) };
    }

    private static IEnumerable<Stagenode> Scripts()
    {
        yield return ArtEntries.Backdrop();
        for (var i = 0; i < Languages.Length; i++)
        {
            yield return new Stagenode("Panel", Rect.Around(0, 800 - i * 225, 980, 190)) { new Picture(PanelArt.Inset) };
            yield return new Stagenode("Name", Rect.Around(0, 860 - i * 225, 900, 50)) { new Label(Languages[i].Language, Type.Small) { Align = TextAlign.Left } };
            yield return new Stagenode("Text", Rect.Around(0, 785 - i * 225, 900, 120)) { new Label(Languages[i].Text, Type.Body) { Fit = TextFit.Wrap } };
        }
    }
}
